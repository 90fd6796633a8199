/** The variant of each layer of the drawing that a pose shows, and how far its layers are turned (degrees). */
export interface Pose {
  /** Left and right in the picture. */
  arms: [string, string];
  eyes: string;
  mouth: string;
  cheeks: string;
  brows?: string;
  /** Painted around the head. */
  effects?: string;
  /** Both ears; up is positive. */
  ears: number;
  /** How far the head is lowered, and its tilt. */
  head: [down: number, tilt: number];
  crest?: number;
  gaze?: [right: number, down: number];
  /** The turn of the raised right arm while it waves. */
  wave?: number;
}

const idle: Pose = {
  arms: ['rest', 'rest'],
  eyes: 'open',
  mouth: 'smile',
  cheeks: 'soft',
  ears: 0,
  head: [0, 0],
};
const happy: Pose = { ...idle, arms: ['wave', 'wave'], eyes: 'smile', mouth: 'laugh', ears: 20 };
const shy: Pose = {
  ...idle,
  arms: ['cheek', 'cheek'],
  gaze: [-3, 2],
  brows: 'soft',
  mouth: 'rest',
  cheeks: 'deep',
  ears: -16,
  head: [0, 5],
};
const tired: Pose = {
  ...idle,
  arms: ['hang', 'hang'],
  eyes: 'half',
  brows: 'worried',
  mouth: 'wobble',
  cheeks: 'none',
  ears: -38,
  head: [4, -6],
  crest: -10,
};

const greeting: Pose = { ...happy, arms: ['hip', 'wave'] };
const hiding: Pose = {
  ...shy,
  arms: ['cover', 'cover'],
  eyes: 'smile',
  brows: undefined,
  gaze: undefined,
  ears: -20,
};
const yawning: Pose = {
  ...tired,
  arms: ['hang', 'chin'],
  eyes: 'closed',
  brows: 'high',
  mouth: 'yawn',
  cheeks: 'soft',
  ears: -24,
  head: [0, -5],
  crest: 0,
};

const talking = (mouth: string, down: number, tilt: number): Pose => ({ ...idle, mouth, head: [down, tilt] });
const waving = (wave: number, down: number, tilt: number): Pose => ({
  ...greeting,
  wave,
  head: [down, tilt],
});

const angry: Pose = {
  ...idle,
  arms: ['hip', 'hip'],
  eyes: 'firm',
  brows: 'angry',
  mouth: 'pout',
  cheeks: 'deep',
  ears: 24,
};
const worried: Pose = {
  ...idle,
  arms: ['hold', 'hold'],
  brows: 'worried',
  mouth: 'wobble',
  ears: -26,
  head: [0, -3],
};
const serious: Pose = {
  ...idle,
  arms: ['hip', 'chin'],
  eyes: 'level',
  brows: 'flat',
  mouth: 'flat',
  ears: 8,
};

export const restingPoses = {
  idle,
  angry: { ...angry, effects: 'steam' },
  worried: { ...worried, effects: 'sweat' },
  serious: { ...serious, effects: 'dots' },
  happy,
  shy,
  calm: idle,
  tired,
};

export const talkingPoses = [
  talking('smile', 0, 0),
  talking('talk-a', -1, 1),
  talking('talk-e', -1, 2),
  talking('talk-o', 0, 1),
  talking('talk-m', 1, 0),
  talking('talk-a', 0, 0),
  talking('talk-i', -1, -1),
  talking('talk-u', -1, -2),
  talking('talk-e', 0, -1),
  talking('talk-m', 1, 0),
];

/** The poses of each gesture, in their order. With a single one, only the whole figure moves. */
export const gesturePoses = {
  angry: [{ ...angry, arms: ['fist', 'fist'], mouth: 'frown', ears: 30 }],
  worried: [{ ...worried, arms: ['head', 'head'], mouth: 'talk-o', ears: -30, head: [0, 0] }],
  serious: [{ ...serious, arms: ['hip', 'wave'], ears: 12 }],
  happy: [
    waving(0, 0, -4),
    waving(6, 0, -3),
    waving(13, -1, -2),
    waving(5, -1, -1),
    waving(-4, 0, -4),
    waving(4, 0, -3),
    waving(13, -1, -2),
    waving(5, -1, -1),
    waving(-4, 0, -4),
    waving(0, 0, -3),
  ],
  shy: [
    happy,
    { ...happy, arms: ['rest', 'rest'], mouth: 'smile', ears: 8 },
    { ...shy, arms: ['rest', 'rest'], ears: 0, head: [0, 2] },
    { ...shy, head: [2, 3] },
    { ...shy, eyes: 'closed', head: [5, 4] },
    { ...shy, head: [2, 5] },
    shy,
    { ...shy, eyes: 'closed', head: [5, 5] },
    { ...hiding, head: [4, 0] },
    { ...hiding, head: [3, 0] },
  ],
  tired: [
    tired,
    { ...tired, head: [6, -8] },
    { ...tired, eyes: 'closed', mouth: 'talk-u', head: [6, -8] },
    { ...yawning, mouth: 'talk-o' },
    yawning,
    { ...yawning, mouth: 'talk-o', head: [2, -5] },
    { ...tired, eyes: 'closed', head: [6, -8] },
  ],
} satisfies Record<string, Pose[]>;
