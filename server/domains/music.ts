import type { Json } from '../../src/app/core/utils/json_value.ts';
import { type MakeDomain, paged } from '../domain.ts';
import { pieces } from '../seeds/music.ts';
import { reacted } from '../shared/reactions.ts';
import type { Resident } from '../world.ts';

/** Music under residents' films. */
export const music: MakeDomain = (world) => {
  const library = pieces.map(([file, name, author, seconds, hot]) => ({
    id: world.newId(),
    file,
    name,
    author,
    seconds,
    isHot: hot !== undefined,
  }));
  type Piece = (typeof library)[number];

  // The app sends favourite music with the number for comments. That works because ids are unique across all kinds.
  const isKept = (by: Resident, { id }: Piece) => reacted(world, by, 'favorite', { kind: 'comment', id });
  const row = (by: Resident, piece: Piece): Json => ({
    id: String(piece.id),
    name: piece.name,
    author: piece.author,
    image: world.file(`music/${piece.file}.webp`),
    link: world.file(`music/${piece.file}.m4a`),
    duration: `${Math.floor(piece.seconds / 60)}:${String(piece.seconds % 60).padStart(2, '0')}`,
    isHot: piece.isHot ? 1 : 0,
    favorite: isKept(by, piece) ? 1 : 0,
  });
  const list = (by: Resident, found: Piece[], query: Json) => paged(found, query, (piece) => row(by, piece));

  return {
    calls: {
      'GET community/music/list': ({ query, resident }) => {
        const word = query.name ?? '';
        const found = library.filter(
          ({ name, author, isHot }) =>
            (name.includes(word) || author.includes(word)) && (query.isHot !== '1' || isHot),
        );
        return list(resident, found, query);
      },
      'GET community/music/myFavoriteslist': ({ query, resident }) =>
        list(
          resident,
          library.filter((piece) => isKept(resident, piece)),
          query,
        ),
    },
  };
};
