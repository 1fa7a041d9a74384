import {
  BracesGlyph,
  CompassGlyph,
  FilePenGlyph,
  FileTextGlyph,
  GitCompareArrowsGlyph,
  ListChecksGlyph,
  ListTreeGlyph,
  ScissorsGlyph,
  ShapesGlyph,
  TableGlyph,
} from '@quendal/icons/glyphs'
import type { ComponentType } from 'react'
import type { JsonDocument } from './document'
import { detectJsonKind, isSchemaLike } from './kind'

export type JsonView = 'code' | 'edit' | 'diff' | 'tree' | 'path' | 'table' | 'document' | 'schema' | 'shrink' | 'kind'

interface JsonViewFace {
  readonly title: string
  readonly Icon: ComponentType<{ className?: string }>
  /** Why it can't be shown, when it can't. */
  readonly reason?: string
}

export const JSON_VIEWS: Readonly<Record<JsonView, JsonViewFace>> = {
  code: { title: 'View', Icon: BracesGlyph },
  edit: { title: 'Edit', Icon: FilePenGlyph },
  diff: { title: 'Compare', Icon: GitCompareArrowsGlyph, reason: 'nothing to compare with' },
  tree: { title: 'Tree', Icon: ListTreeGlyph },
  path: { title: 'Path explorer', Icon: CompassGlyph },
  table: { title: 'Table', Icon: TableGlyph, reason: 'not a list of records' },
  document: { title: 'Document', Icon: FileTextGlyph },
  schema: { title: 'Schema outline', Icon: ListChecksGlyph, reason: 'not a schema' },
  shrink: { title: 'Shrink for AI', Icon: ScissorsGlyph },
  kind: { title: 'Kind', Icon: ShapesGlyph, reason: 'not a kind' },
}

export interface JsonViewGroup {
  readonly id: string
  readonly title: string
  readonly Icon: JsonViewFace['Icon']
  readonly views: readonly [JsonView, ...JsonView[]]
}

/** Each is one button of the header. */
export const JSON_VIEW_GROUPS: readonly JsonViewGroup[] = [
  { id: 'code', title: 'Code', Icon: BracesGlyph, views: ['code', 'diff'] },
  { id: 'edit', title: 'Edit', Icon: FilePenGlyph, views: ['edit'] },
  { id: 'tree', title: 'Tree', Icon: ListTreeGlyph, views: ['tree', 'path'] },
  { id: 'table', title: 'Table', Icon: TableGlyph, views: ['table'] },
  { id: 'document', title: 'Document', Icon: FileTextGlyph, views: ['document', 'schema'] },
  { id: 'shrink', title: 'Shrink for AI', Icon: ScissorsGlyph, views: ['shrink'] },
  { id: 'kind', title: 'Kind', Icon: ShapesGlyph, views: ['kind'] },
]

export type AvailableViews = Readonly<Record<JsonView, boolean>>

interface Circumstances {
  /** Nothing while there is no data. */
  readonly data?: JsonDocument
  readonly isStreaming: boolean
  readonly isCompared: boolean
}

export function availableViews({ data, isStreaming, isCompared }: Circumstances): AvailableViews {
  const hasData = data !== undefined
  return {
    code: true,
    edit: !isStreaming,
    diff: hasData && isCompared,
    tree: hasData,
    path: hasData,
    table: hasData && data.tables.length > 0,
    document: hasData,
    schema: hasData && isSchemaLike(data.value),
    shrink: hasData,
    kind: hasData && detectJsonKind(data.value) !== undefined,
  }
}

/** What a press on a group's button shows; nothing when none of its views is available. */
export function viewOfGroup({ views }: JsonViewGroup, available: AvailableViews): JsonView | undefined {
  if (views.includes('schema') && available.schema) return 'schema'
  return views.find((view) => available[view])
}
