/**
 * The tab bar's outline as an SVG path, with round upper corners and a notch for the middle button. Lengths are in
 * pixels; `w` is one design unit. The curves beside the notch begin 10 pixels before it on every screen.
 */
export function bottomNavOutline(width: number, height: number, w: number): string {
  const centre = width / 2;
  const notch = 34.5 * w;
  const depth = 27 * w;
  const corner = 12 * w;
  const [left, right] = [centre - notch, centre + notch];
  return [
    `M0 ${height}V${corner}Q0 0 ${corner} 0`,
    `H${left - 10}C${left} 0 ${left + 2} ${depth} ${centre} ${depth}`,
    `C${right - 2} ${depth} ${right} 0 ${right + 10} 0`,
    `H${width - corner}Q${width} 0 ${width} ${corner}V${height}Z`,
  ].join('');
}
