/** The eight moods of 小屿. */
export class EmotionType {
  static readonly idle = new EmotionType('idle', '待机', '待机1.png', '待机2.png');
  static readonly angry = new EmotionType('angry', '生气', '1生气.png', '18生气握拳.png');
  static readonly worried = new EmotionType('worried', '担心', '2担心.png', '19担心.png');
  static readonly serious = new EmotionType('serious', '严肃', '3严肃.png', '20严肃.png');
  static readonly happy = new EmotionType('happy', '开心', '4开心.png', '21开心挥手.png');
  static readonly shy = new EmotionType('shy', '害羞', '5害羞.png', '25害羞点头.png');
  static readonly calm = new EmotionType('calm', '平静', '6平静.png');
  static readonly tired = new EmotionType('tired', '疲惫', '7疲惫.png', '27疲惫.png');

  static readonly values = [
    EmotionType.idle,
    EmotionType.angry,
    EmotionType.worried,
    EmotionType.serious,
    EmotionType.happy,
    EmotionType.shy,
    EmotionType.calm,
    EmotionType.tired,
  ];

  private constructor(
    readonly name: 'idle' | 'angry' | 'worried' | 'serious' | 'happy' | 'shy' | 'calm' | 'tired',
    readonly label: string,
    readonly basicFile: string,
    readonly gestureFile?: string,
  ) {}

  get basicAsset(): string {
    return `assets/emotions/${this.basicFile}`;
  }

  get gestureAsset(): string | null {
    return this.gestureFile ? `assets/emotions/${this.gestureFile}` : null;
  }

  /** The mood for the word that the server sends with an answer; `idle` for a word we don't know. */
  static fromString(text: string): EmotionType {
    return words.get(text.trim().toLowerCase()) ?? EmotionType.idle;
  }
}

const words = new Map(
  Object.entries({
    happy: 'laughing funny loving winking cool kissy delicious confident silly relaxed',
    angry: 'anger shocked',
    tired: 'sad crying sleepy',
    worried: 'worry confused',
    serious: 'thinking',
    shy: 'embarrassed surprised',
    calm: 'neutral',
  }).flatMap(([name, others]) => {
    const emotion = EmotionType.values.find((value) => value.name === name) as EmotionType;
    return [name, emotion.label, ...others.split(' ')].map((word) => [word, emotion] as const);
  }),
);
