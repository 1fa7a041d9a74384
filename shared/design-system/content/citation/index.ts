export { CitationChip, type CitationChipProps } from './citation-chip'
export { CitationPopoverBody, type CitationPopoverBodyProps } from './citation-popover-body'
