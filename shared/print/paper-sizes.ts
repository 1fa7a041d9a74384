/** Upright sheets, in millimetres: width and height. */
export const PAPER_SIZES = {
  a3: [297, 420],
  a4: [210, 297],
  a5: [148, 210],
  b4: [250, 353],
  b5: [176, 250],
  'jis-b4': [257, 364],
  'jis-b5': [182, 257],
  letter: [215.9, 279.4],
  legal: [215.9, 355.6],
  ledger: [279.4, 431.8],
  executive: [184.15, 266.7],
} as const satisfies Readonly<Record<string, readonly [width: number, height: number]>>
