// What changes a block's text: each editor reads a text into fields, and writes back the changed values alone.

export { BlockControls } from './by-type'
export {
  type BlockControlDefinition,
  type ControlChildren,
  type ControlChoiceField,
  type ControlColumn,
  type ControlField,
  type ControlModel,
  type ControlRefusal,
  type ControlRow,
  type ControlRowsField,
  type ControlTextAreaField,
  type ControlValueField,
  isRefusal,
} from './definition'
export { parseDelimitedGrid, setDelimitedCell } from './delimited'
export {
  type Alignment,
  type MarkdownTable,
  parseMarkdownTable,
  type TableCells,
  TableWriteRefused,
  tableAlignments,
  tableHeaderKey,
  writeMarkdownTable,
} from './markdown-table'
export { MERMAID_CONTROL } from './mermaid'
export {
  applySplices,
  editJsonMember,
  findJsonMember,
  type JsonNode,
  parsePositionedJson,
  type Splice,
  sameCellValue,
} from './positioned-json'
export { cameFromOtherParent, moveRowToList, moveRowToParent } from './row-moves'
export { svgSourceControl } from './svg'
