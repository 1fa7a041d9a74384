import {
  AudioLinesGlyph,
  BotGlyph,
  BracesGlyph,
  Building2Glyph,
  Columns3Glyph,
  FileGlyph,
  FileSpreadsheetGlyph,
  FileTextGlyph,
  FolderKanbanGlyph,
  type Glyph,
  Grid2x2Glyph,
  LayersGlyph,
  Link2Glyph,
  ListChecksGlyph,
  ListGlyph,
  Rows3Glyph,
  SquareCheckGlyph,
  StickyNoteGlyph,
  TableGlyph,
  TagsGlyph,
} from '@quendal/icons/glyphs'

const GROUPS: readonly (readonly [Glyph, ...types: string[]])[] = [
  [ListGlyph, 'pick_list', 'structured_list', 'picklist'],
  [ListChecksGlyph, 'structured_list_group', 'structured_list_item', 'picklist_group', 'picklist_item'],
  [TableGlyph, 'table'],
  [Columns3Glyph, 'table_column', 'table_schema'],
  [Rows3Glyph, 'table_row'],
  [Grid2x2Glyph, 'table_cell', 'dataset_cell'],
  [SquareCheckGlyph, 'task'],
  [StickyNoteGlyph, 'note'],
  [FolderKanbanGlyph, 'project'],
  [BotGlyph, 'agent', 'agent_app', 'app'],
  [Building2Glyph, 'organization'],
  [TagsGlyph, 'scope_type'],
  [LayersGlyph, 'scope'],
  [BracesGlyph, 'context_item', 'context_value'],
  [AudioLinesGlyph, 'transcript', 'transcript_segment', 'session_transcript', 'transcript_session', 'studio_session'],
  [FileSpreadsheetGlyph, 'workbook', 'workbook_sheet'],
  [FileTextGlyph, 'document', 'udt_document', 'document_page'],
  [FileGlyph, 'file', 'media', 'file_page'],
]

const GLYPHS: ReadonlyMap<string, Glyph> = new Map(
  GROUPS.flatMap(([glyph, ...types]) => types.map((type) => [type, glyph] as const)),
)

/** The picture of what a reference names, by its type. */
export const referenceGlyph = (type: string): Glyph => GLYPHS.get(type) ?? Link2Glyph
