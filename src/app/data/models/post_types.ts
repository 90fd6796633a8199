/** The server's `type` for posts of pictures and text, and for films. */
export const postTypes = { pictures: 1, film: 2 } as const;
export type PostType = (typeof postTypes)[keyof typeof postTypes];

/** The server's `type` for the parts of a post's text. Residents are mentioned after the text. */
export const textParts = { text: 1, topic: 2, mention: 3 } as const;
