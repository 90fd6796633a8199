/** The eight moods of 小屿. */
export class EmotionType {
  static readonly idle = new EmotionType('idle', '待机');
  static readonly angry = new EmotionType('angry', '生气');
  static readonly worried = new EmotionType('worried', '担心');
  static readonly serious = new EmotionType('serious', '严肃');
  static readonly happy = new EmotionType('happy', '开心');
  static readonly shy = new EmotionType('shy', '害羞');
  static readonly calm = new EmotionType('calm', '平静', false);
  static readonly tired = new EmotionType('tired', '疲惫');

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
    readonly hasGesture = true,
  ) {}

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
