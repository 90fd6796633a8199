const { PI, atan2, cos, hypot, sin } = Math;

interface Rib {
  x: number;
  y: number;
  half: number;
  turn: number;
}

/**
 * An arm's outline runs from the shoulder past the bend to the paw, around it, and back on the other side. Ribs lie
 * across it at these three places. The paw is held by its distance and direction from the bend, so that it swings.
 * The numbers of an outline stand at these places: "M0 1Q2 3 4 5A6 7 8 9 10 11 12Q13 14 15 16A17 18 …".
 */
function bones(outline: string) {
  const n = outline.match(/-?\d*\.?\d+/g)?.map(Number) ?? [];
  const rib = (from: number, to: number): Rib => {
    const [x1 = 0, y1 = 0, x2 = 0, y2 = 0] = [n[from], n[from + 1], n[to], n[to + 1]];
    return {
      x: (x1 + x2) / 2,
      y: (y1 + y2) / 2,
      half: hypot(x2 - x1, y2 - y1) / 2,
      turn: atan2(y2 - y1, x2 - x1),
    };
  };
  const [shoulder, bend, paw] = [rib(0, 15), rib(2, 13), rib(4, 11)];
  const [x, y] = [paw.x - bend.x, paw.y - bend.y];
  return { shoulder, bend, paw, reach: hypot(x, y), aim: atan2(y, x), round: [n[17] ?? 0, n[6] ?? 0] };
}

const steps = 10;

/** The steps of a movement from one arm to another: the arm's outline, and where its paw is. */
export function armSwing(from: string, to: string) {
  const [a, b] = [bones(from), bones(to)];
  return Array.from({ length: steps + 1 }, (_, step) => {
    const mix = (one = 0, other = 0) => one + ((other - one) * step) / steps;
    const turn = (one: number, other: number) => mix(one, one + ((other - one + 5 * PI) % (2 * PI)) - PI);
    const rib = (one: Rib, other: Rib): Rib => ({
      x: mix(one.x, other.x),
      y: mix(one.y, other.y),
      half: mix(one.half, other.half),
      turn: turn(one.turn, other.turn),
    });
    const [shoulder, bend, paw] = [rib(a.shoulder, b.shoulder), rib(a.bend, b.bend), rib(a.paw, b.paw)];
    const [reach, aim] = [mix(a.reach, b.reach), turn(a.aim, b.aim)];
    paw.x = bend.x + reach * cos(aim);
    paw.y = bend.y + reach * sin(aim);

    const end = ({ x, y, half, turn }: Rib, side: 1 | -1) =>
      `${(x + side * half * cos(turn)).toFixed(1)} ${(y + side * half * sin(turn)).toFixed(1)}`;
    const [small, large] = a.round.map((radius, i) => mix(radius, b.round[i]));
    const outline = [
      `M${end(shoulder, -1)}Q${end(bend, -1)} ${end(paw, -1)}A${large} ${large} 0 0 0 ${end(paw, 1)}`,
      `Q${end(bend, 1)} ${end(shoulder, 1)}A${small} ${small} 0 0 0 ${end(shoulder, -1)}Z`,
    ].join('');
    return { outline, paw };
  });
}
