const { PI, abs, cos, sin, sqrt } = Math;

/** The Krasovsky ellipsoid, on which the Chinese datum is defined. */
const radius = 6378245;
const eccentricity = 0.006693421622965943;

/** A sum of sine waves over `value`, each given as `[height, frequency]`. */
const waves = (value: number, ...parts: [number, number][]) =>
  parts.reduce((sum, [height, frequency]) => sum + height * sin(value * frequency * PI), 0) * (2 / 3);

export const CoordinateTransform = {
  /** Phones measure in WGS-84; Chinese maps are drawn in GCJ-02, some 500 m beside it. Outside China both agree. */
  wgs84ToGcj02(latitude: number, longitude: number) {
    if (longitude < 72.004 || longitude > 137.8347 || latitude < 0.8293 || latitude > 55.8271)
      return { latitude, longitude };
    const x = longitude - 105;
    const y = latitude - 35;
    const ripple = waves(x, [20, 6], [20, 2]);
    const north =
      -100 +
      2 * x +
      3 * y +
      0.2 * y * y +
      0.1 * x * y +
      0.2 * sqrt(abs(x)) +
      ripple +
      waves(y, [20, 1], [40, 1 / 3]) +
      waves(y, [160, 1 / 12], [320, 1 / 30]);
    const east =
      300 +
      x +
      2 * y +
      0.1 * x * x +
      0.1 * x * y +
      0.1 * sqrt(abs(x)) +
      ripple +
      waves(x, [20, 1], [40, 1 / 3]) +
      waves(x, [150, 1 / 12], [300, 1 / 30]);
    const angle = (latitude / 180) * PI;
    const bend = 1 - eccentricity * sin(angle) ** 2;
    const meridian = (radius * (1 - eccentricity)) / (bend * sqrt(bend));
    return {
      latitude: latitude + (north * 180) / (meridian * PI),
      longitude: longitude + (east * 180) / ((radius / sqrt(bend)) * cos(angle) * PI),
    };
  },
};
