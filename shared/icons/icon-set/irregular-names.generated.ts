// Written by `npm run generate`; change the generator, not this file.

/** The icons of the set whose glyph name does not follow from their component's name. */
export const IRREGULAR_NAMES: Readonly<Record<string, string>> = {
  ArrowDown01: 'arrow-down-0-1',
  ArrowDown10: 'arrow-down-1-0',
  ArrowUp01: 'arrow-up-0-1',
  ArrowUp10: 'arrow-up-1-0',
  ArrowsFromAxisDashedHorizontal: 'unfold-vertical',
  ArrowsToAxisDashedHorizontal: 'fold-vertical',
  BuildingComplex: 'building-2',
  CircleExclamationPoint: 'circle-alert',
  EighthNotes: 'music',
  Grid2x2: 'grid-2x2',
  Grid2x2Check: 'grid-2x2-check',
  Grid2x2Plus: 'grid-2x2-plus',
  Grid2x2X: 'grid-2x2-x',
  Grid3x2: 'grid-3x2',
  Grid3x3: 'grid-3x3',
  Grid3x3Off: 'grid-3x3-off',
  LinkBroken: 'unlink',
  LinkHorizontal: 'link-2',
  TextWrap: 'wrap-text',
  Trash: 'trash-2',
  TriangleExclamationPoint: 'triangle-alert',
}
