// Each type of artifact has a folder here. Pages load none of them themselves: `artifacts/loaders` of rich content does,
// once one is drawn.
export { type KeptState, useKeptState } from './kept-state'
export { type SavePdfOptions, useSavePdf } from './save-pdf'
