// The editors of blocks whose text holds values: each reads a text into fields, and writes back the changed values alone.
import { chartControl } from './chart'
import { comparisonTableControl } from './comparison-table'
import { decisionTreeControl } from './decision-tree'
import type { BlockControlDefinition } from './definition'
import { csvControl, tsvControl } from './delimited'
import { mapControl } from './map'
import { mathProblemControl } from './math-problem'
import { MERMAID_CONTROL } from './mermaid'
import { progressTrackerControl } from './progress-tracker'
import { questionnaireControl } from './questionnaire'
import { statsControl } from './stats'
import { svgSourceControl } from './svg'
import { tableControl } from './table'
import { tasksControl } from './tasks'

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

/**
 * An editor has to stand in this list to be found by its block type; exporting it above is not
 * enough, which is why the Mermaid and SVG editors appear in both places. The map below is built
 * once, when the module loads, and takes its keys from each definition's own type. Those types
 * must differ: if two were the same, the later definition would silently replace the earlier one.
 * The order otherwise shows only when somebody walks through the map. Looking up a type that has
 * no editor gives undefined, so callers have to allow for that.
 */
const definitions: readonly BlockControlDefinition[] = [
  chartControl,
  tableControl,
  csvControl,
  tsvControl,
  questionnaireControl,
  mathProblemControl,
  comparisonTableControl,
  mapControl,
  progressTrackerControl,
  decisionTreeControl,
  MERMAID_CONTROL,
  svgSourceControl,
  statsControl,
  tasksControl,
]

/** The editors by their block type. */
export const BlockControls: ReadonlyMap<string, BlockControlDefinition> = new Map(
  definitions.map((definition) => [definition.type, definition]),
)
