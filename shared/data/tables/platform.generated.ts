// Written by `npm run generate doors` from the database. Do not edit.

import type { FunctionDoor, TableDoor } from '../doors/declarations'

export type AssociationAnchorsRow = {
  association_id: string
  kind: string
  payload: unknown
  created_by: string | null
}

export const association_anchors: TableDoor<AssociationAnchorsRow, Partial<AssociationAnchorsRow> & Pick<AssociationAnchorsRow, 'association_id' | 'payload'>> = {
  schema: 'platform',
  name: 'association_anchors',
  kind: 'table',
  type: 'detail',
  pk: ['association_id'],
  org: { rule: 'none' },
  versioned: false,
  softDelete: false,
  archive: null,
  readOnly: false,
  deletesRefused: false,
  readOnlyColumns: [],
  listScope: null,
  realtime: false,
  createdBy: true,
  anonRead: false,
}

export type AssociationsRow = {
  id: string
  organization_id: string
  source_type: string
  source_id: string
  target_type: string
  target_id: string
  role: string | null
  label: string | null
  metadata: unknown
  created_by: string | null
  created_at: string
  deleted_at: string | null
}

export const associations: TableDoor<AssociationsRow, Partial<AssociationsRow> & Pick<AssociationsRow, 'source_type' | 'source_id' | 'target_type' | 'target_id'>> = {
  schema: 'platform',
  name: 'associations',
  kind: 'table',
  type: 'system',
  pk: ['id'],
  org: { rule: 'binding' },
  versioned: false,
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

export type EntityTypesRow = {
  token: string
  label: string
  schema_name: string
  table_name: string
  title_column: string
  is_active: boolean
}

export const entity_types: TableDoor<EntityTypesRow, Partial<EntityTypesRow> & Pick<EntityTypesRow, 'token' | 'label' | 'schema_name' | 'table_name' | 'title_column'>> = {
  schema: 'platform',
  name: 'entity_types',
  kind: 'table',
  type: 'system',
  pk: ['token'],
  org: { rule: 'none' },
  versioned: false,
  softDelete: false,
  archive: null,
  readOnly: false,
  deletesRefused: false,
  readOnlyColumns: [],
  listScope: 'organization',
  realtime: false,
  createdBy: false,
  anonRead: false,
}

export type NoteDocumentsRow = {
  id: string
  body: string
  created_by: string
  created_at: string
  deleted_at: string | null
}

export const note_documents: TableDoor<NoteDocumentsRow, Partial<NoteDocumentsRow>> = {
  schema: 'platform',
  name: 'note_documents',
  kind: 'table',
  type: 'entity',
  pk: ['id'],
  org: { rule: 'none' },
  versioned: false,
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

export type OrvekActionLedgerRow = {
  key: string
  organization_id: string
  conversation_id: string | null
  kind: string | null
  type: string | null
  message: string | null
  receipt: unknown
  created_at: string
}

export const orvek_action_ledger: TableDoor<OrvekActionLedgerRow, Partial<OrvekActionLedgerRow> & Pick<OrvekActionLedgerRow, 'key'>> = {
  schema: 'platform',
  name: 'orvek_action_ledger',
  kind: 'table',
  type: 'ledger',
  pk: ['key'],
  org: { rule: 'binding' },
  versioned: false,
  softDelete: false,
  archive: null,
  readOnly: false,
  deletesRefused: false,
  readOnlyColumns: [],
  listScope: null,
  realtime: false,
  createdBy: false,
  anonRead: false,
}

export const cmt_add: FunctionDoor<
  Record<string, unknown>,
  unknown
> = {
  schema: 'platform',
  name: 'cmt_add',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const cmt_delete: FunctionDoor<
  Record<string, unknown>,
  unknown
> = {
  schema: 'platform',
  name: 'cmt_delete',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const cmt_edit: FunctionDoor<
  Record<string, unknown>,
  unknown
> = {
  schema: 'platform',
  name: 'cmt_edit',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const cmt_list: FunctionDoor<
  {
    p_entity_type: string | null
    p_entity_id: string | null
  },
  {
    id: string | null
    parent_id: string | null
    body: string | null
    suggested_text: string | null
    anchor: unknown
    created_by: string | null
    created_by_tier: string | null
    author_agent_id: string | null
    author_agent_name: string | null
    author_display_name: string | null
    author_email: string | null
    author_avatar_url: string | null
    created_at: string | null
    resolved_at: string | null
    version: number | null
    edited_at: string | null
    client_request_id: string | null
  }[]
> = {
  schema: 'platform',
  name: 'cmt_list',
  roles: ['authenticated', 'service_role'],
  registered: true,
  returnsSet: true,
}

export const cmt_list_admin: FunctionDoor<
  Record<string, unknown>,
  Record<string, unknown>[]
> = {
  schema: 'platform',
  name: 'cmt_list_admin',
  roles: ['authenticated'],
  registered: true,
  returnsSet: true,
}

export const cmt_mention_candidates: FunctionDoor<
  Record<string, unknown>,
  Record<string, unknown>[]
> = {
  schema: 'platform',
  name: 'cmt_mention_candidates',
  roles: ['authenticated', 'service_role'],
  registered: true,
  returnsSet: true,
}

export const cmt_mention_notify: FunctionDoor<
  Record<string, unknown>,
  unknown
> = {
  schema: 'platform',
  name: 'cmt_mention_notify',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const cmt_resolve: FunctionDoor<
  Record<string, unknown>,
  unknown
> = {
  schema: 'platform',
  name: 'cmt_resolve',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const drill_ask: FunctionDoor<
  {
    p_organization_id: string | null
    p_source: unknown
    p_question: unknown
  },
  unknown
> = {
  schema: 'platform',
  name: 'drill_ask',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const drill_describe: FunctionDoor<
  {
    p_organization_id: string | null
    p_source: unknown
  },
  unknown
> = {
  schema: 'platform',
  name: 'drill_describe',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const drill_rows: FunctionDoor<
  {
    p_organization_id: string | null
    p_source: unknown
    p_question: unknown
  },
  unknown
> = {
  schema: 'platform',
  name: 'drill_rows',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const entity_archive: FunctionDoor<
  {
    p_entity_type: string | null
    p_ids: readonly string[] | null
  },
  unknown
> = {
  schema: 'platform',
  name: 'entity_archive',
  roles: ['authenticated', 'service_role'],
  registered: false,
}

export const entity_columns: FunctionDoor<
  {
    p_token: string | null
    p_organization_id?: string | null
  },
  unknown
> = {
  schema: 'platform',
  name: 'entity_columns',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const entity_get: FunctionDoor<
  {
    p_entity_type: string | null
    p_ids: readonly string[] | null
  },
  unknown
> = {
  schema: 'platform',
  name: 'entity_get',
  roles: ['authenticated', 'service_role'],
  registered: false,
}

export const entity_insert: FunctionDoor<
  {
    p_entity_type: string | null
    p_organization_id: string | null
    p_rows: unknown
  },
  unknown
> = {
  schema: 'platform',
  name: 'entity_insert',
  roles: ['authenticated', 'service_role'],
  registered: false,
}

export const entity_list_scoped: FunctionDoor<
  {
    p_entity_type: string | null
    p_scope?: unknown
    p_filter?: unknown
    p_search?: string | null
    p_sort?: unknown
    p_archived?: string | null
    p_page_size?: number | null
    p_after?: string | null
    p_with_total?: boolean | null
  },
  unknown
> = {
  schema: 'platform',
  name: 'entity_list_scoped',
  roles: ['authenticated', 'service_role'],
  registered: false,
}

export const entity_unarchive: FunctionDoor<
  {
    p_entity_type: string | null
    p_ids: readonly string[] | null
  },
  unknown
> = {
  schema: 'platform',
  name: 'entity_unarchive',
  roles: ['authenticated', 'service_role'],
  registered: false,
}

export const entity_update: FunctionDoor<
  {
    p_entity_type: string | null
    p_id: string | null
    p_patch: unknown
    p_base_version?: number | null
  },
  unknown
> = {
  schema: 'platform',
  name: 'entity_update',
  roles: ['authenticated', 'service_role'],
  registered: false,
}

export const knob_resolve: FunctionDoor<
  {
    p_feature: string | null
    p_key: string | null
    p_organization_id?: string | null
  },
  unknown
> = {
  schema: 'platform',
  name: 'knob_resolve',
  roles: ['authenticated', 'service_role'],
  registered: false,
}

export const my_marks: FunctionDoor<
  {
    p_kind?: string | null
    p_entity_type?: string | null
  },
  {
    entity_type: string | null
    entity_id: string | null
    is_favorite: boolean | null
  }[]
> = {
  schema: 'platform',
  name: 'my_marks',
  roles: ['authenticated', 'service_role'],
  registered: true,
  returnsSet: true,
}

export const set_favorite: FunctionDoor<
  {
    p_entity_type: string | null
    p_entity_id: string | null
    p_is_favorite: boolean | null
  },
  null
> = {
  schema: 'platform',
  name: 'set_favorite',
  roles: ['authenticated', 'service_role'],
  registered: true,
}
