const marks = [
  [
    '#f25a5a',
    'M12 20c-5 0-8-3-8-8 3 0 6 1.5 8 4.5 2-3 5-4.5 8-4.5 0 5-3 8-8 8M8.5 12C8.5 9 10 6.5 12 5c2 1.5 3.5 4 3.5 7',
  ],
  ['#3d8bfd', 'm5 19 7.2-7.2m2.6-7a4 4 0 0 0-2.6 7 4 4 0 0 0 7-2.6l-2.7 1-2.7-2.7z'],
  ['#22b573', 'M12 3v8M8 11h8l2 9H6ZM10 20v-4M14 20v-4'],
  [
    '#f8872e',
    'M12 4a8 8 0 1 0 0 16 8 8 0 0 0 0-16M9 11v.01M15 11v.01M9 15c1.5 1.5 4.5 1.5 6 0M12 4c0 2-1 2.5-2 2.5',
  ],
  ['#8a63f0', 'm4 11 8-7 8 7M6 10v10h12V10M12 12.5v5M9.5 15h5'],
] as const;

/** For a service without a picture of its own, by its place among the others. */
export function serviceIcon(place: number): string {
  const [colour, path] = marks[place % marks.length] ?? marks[0];
  const svg = `<svg xmlns="http://www.w3.org/2000/svg" viewBox="-6 -6 36 36"><circle cx="12" cy="12" r="18" fill="${colour}" fill-opacity=".14"/><path d="${path}" fill="none" stroke="${colour}" stroke-width="1.6" stroke-linecap="round" stroke-linejoin="round"/></svg>`;
  return `data:image/svg+xml,${encodeURIComponent(svg)}`;
}
