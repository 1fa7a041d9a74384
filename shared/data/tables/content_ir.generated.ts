// Written by `npm run generate doors` from the database. Do not edit.

import type { FunctionDoor, TableDoor } from '../doors/declarations'

export type KindComponentRow = {
  id: string
  organization_id: string
  kind_definition_id: string
  platform: string
  role: string
  component_key: string
  source: string
  is_active: boolean
  is_default: boolean
  sort_order: number
  config: unknown
  component_source: string | null
  props_transform: string | null
  pinned_kind_version: number | null
  version: number
  created_by: string | null
  created_at: string
  updated_by: string | null
  updated_at: string
  deleted_at: string | null
}

export const kind_component: TableDoor<KindComponentRow, Partial<KindComponentRow> & Pick<KindComponentRow, 'kind_definition_id' | 'component_key'>> = {
  schema: 'content_ir',
  name: 'kind_component',
  kind: 'table',
  type: 'detail',
  pk: ['id'],
  org: { rule: 'binding' },
  versioned: true,
  softDelete: true,
  archive: null,
  readOnly: false,
  deletesRefused: false,
  readOnlyColumns: [],
  listScope: null,
  realtime: true,
  createdBy: true,
  anonRead: true,
}

export type KindComponentLayerRow = {
  id: string
  organization_id: string
  kind: string
  platform: string
  role: string
  component_key: string
  source: string
  is_active: boolean
  config: unknown
  component_source: string | null
  props_transform: string | null
  pinned_kind_version: number | null
  audience_user_id: string | null
  audience_organization_id: string | null
  version: number
  created_by: string | null
  created_at: string
  updated_by: string | null
  updated_at: string
  deleted_at: string | null
}

export const kind_component_layer: TableDoor<KindComponentLayerRow, Partial<KindComponentLayerRow> & Pick<KindComponentLayerRow, 'kind' | 'component_key'>> = {
  schema: 'content_ir',
  name: 'kind_component_layer',
  kind: 'table',
  type: null,
  pk: ['id'],
  org: { rule: 'binding' },
  versioned: true,
  softDelete: true,
  archive: null,
  readOnly: false,
  deletesRefused: false,
  readOnlyColumns: [],
  listScope: 'mine',
  realtime: false,
  createdBy: true,
  anonRead: false,
}

export type KindDefinitionRow = {
  id: string
  organization_id: string
  kind: string
  label: string | null
  data: unknown
  sample_data: unknown
  emitted_json_schema: unknown
  variants: unknown
  metadata: unknown
  is_active: boolean | null
  is_contract_artifact: boolean | null
  visibility: string
  published_to_web: boolean
  version: number
  created_by: string | null
  created_at: string
  updated_by: string | null
  updated_at: string
  deleted_at: string | null
}

export const kind_definition: TableDoor<KindDefinitionRow, Partial<KindDefinitionRow> & Pick<KindDefinitionRow, 'kind'>> = {
  schema: 'content_ir',
  name: 'kind_definition',
  kind: 'table',
  type: 'reference',
  pk: ['id'],
  org: { rule: 'binding' },
  versioned: true,
  softDelete: true,
  archive: null,
  readOnly: false,
  deletesRefused: false,
  readOnlyColumns: [],
  listScope: 'organization',
  realtime: true,
  createdBy: true,
  anonRead: true,
  anonColumns: ['id', 'kind', 'label', 'data', 'sample_data', 'emitted_json_schema', 'is_active', 'visibility', 'published_to_web', 'created_at', 'updated_at', 'deleted_at'],
}

export type KindEdgeRow = {
  id: string
  organization_id: string
  parent_definition_id: string
  child_definition_id: string
  field_name: string
  position: number | null
  created_by: string | null
  created_at: string
  deleted_at: string | null
}

export const kind_edge: TableDoor<KindEdgeRow, Partial<KindEdgeRow> & Pick<KindEdgeRow, 'parent_definition_id' | 'child_definition_id' | 'field_name'>> = {
  schema: 'content_ir',
  name: 'kind_edge',
  kind: 'table',
  type: 'detail',
  pk: ['id'],
  org: { rule: 'binding' },
  versioned: false,
  softDelete: true,
  archive: null,
  readOnly: false,
  deletesRefused: false,
  readOnlyColumns: [],
  listScope: null,
  realtime: false,
  createdBy: true,
  anonRead: true,
}

export type KindExampleRow = {
  id: string
  organization_id: string
  kind_definition_id: string
  is_canonical: boolean
  data: unknown
  created_by: string | null
  created_at: string
  deleted_at: string | null
}

export const kind_example: TableDoor<KindExampleRow, Partial<KindExampleRow> & Pick<KindExampleRow, 'kind_definition_id'>> = {
  schema: 'content_ir',
  name: 'kind_example',
  kind: 'table',
  type: 'detail',
  pk: ['id'],
  org: { rule: 'binding' },
  versioned: false,
  softDelete: true,
  archive: null,
  readOnly: false,
  deletesRefused: false,
  readOnlyColumns: [],
  listScope: null,
  realtime: false,
  createdBy: true,
  anonRead: true,
}

export const kinds_using: FunctionDoor<
  {
    p_kind: string | null
  },
  {
    kind: string | null
    label: string | null
  }[]
> = {
  schema: 'content_ir',
  name: 'kinds_using',
  roles: ['authenticated', 'service_role'],
  registered: true,
  returnsSet: true,
}
