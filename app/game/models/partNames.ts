/**
 * Names by which code finds parts, in built-in models as in saved ones. Under another name a logo, the colour of the
 * ink or a lamp is missing without an error.
 */
export const PART_NAMES = {
  // Spray can
  can: 'Dose',
  canLogo: 'Logo',
  // Paint bucket and ink bottle
  label: 'Etikett',
  labelTitle: 'Etikett Titel',
  labelLine: 'Etikett Zeile',
  labelLine1: 'Etikett Zeile 1',
  labelLine2: 'Etikett Zeile 2',
  // Marker
  body: 'Körper',
  base: 'Boden',
  shoulder: 'Schulter',
  lettering: 'Schrift',
  // Roller
  drum: 'Walze',
  handle: 'Griff',
  // Vehicle: the lamp has either of them in its name, in any case.
  lamp: 'Scheinwerfer',
  headlight: 'headlight',
} as const;
