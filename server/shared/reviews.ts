import type { Int64 } from '../../src/app/core/utils/json_value.ts';
import { chance } from '../seeds/residents.ts';
import { reviews as seeds } from '../seeds/reviews.ts';
import type { Resident, World } from '../world.ts';
import { catalogueOf, type Product, type Worker } from './catalogue.ts';

export interface Review {
  id: Int64;
  by: Resident;
  product: Product;
  /** Who did it, when it was a service. */
  worker?: Worker;
  /** From 1 to 5. */
  stars: number;
  text: string;
  /** The numbers of the ticked labels: "1,5". Missing in seeded reviews, for which domains/mall.ts makes some up. */
  labels?: string;
  /** Below /files/. */
  pictures: string[];
  /** What the shop answers. */
  reply: string;
  isAnonymous: boolean;
  time: number;
}

/** All reviews, the latest first. */
export const reviewsOf = (world: World): Review[] =>
  world.part('reviews', () =>
    catalogueOf(world)
      .products.flatMap((product, n) => {
        const all = seeds[product.category.name] ?? seeds[product.category.parent?.name ?? ''] ?? [];
        // Starts with another text for each product, so that products of one category differ.
        const rows = all.map((_, i) => all[(n * 4 + i) % all.length] as (typeof all)[0]).slice(0, 4);
        return rows.map(([text, stars, pictures = [], reply = ''], i) => ({
          id: world.newId(),
          by: world.residents[(n * 5 + i * 3 + 6) % world.residents.length] as Resident,
          product,
          worker: product.workers[i % Math.max(1, product.workers.length)],
          stars,
          text,
          pictures: pictures.map((name) =>
            name === 'own' ? (product.pictures[0] as string) : `${name}.webp`,
          ),
          reply,
          isAnonymous: chance(n, i) > 0.8,
          time: world.now() - (1 + chance(i, n) * 60 + i * 3) * 24 * 3_600_000,
        }));
      })
      .sort((a, b) => b.time - a.time),
  );

/** How the app asks for a part of them: 1 all, 2 with pictures, 3 bad, 4 good. */
const kinds: Record<string, (review: Review) => boolean> = {
  2: ({ pictures }) => pictures.length > 0,
  3: ({ stars }) => stars <= 2,
  4: ({ stars }) => stars >= 4,
};
export const reviewsOfKind = (reviews: Review[], kind: unknown) =>
  reviews.filter(kinds[String(kind)] ?? (() => true));

export const reviewCounts = (reviews: Review[]) => ({
  allNum: reviews.length,
  hasImgNum: reviewsOfKind(reviews, 2).length,
  badNum: reviewsOfKind(reviews, 3).length,
  greatNum: reviewsOfKind(reviews, 4).length,
});
