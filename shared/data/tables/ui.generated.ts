// Written by `npm run generate doors` from the database. Do not edit.

import type { FunctionDoor, TableDoor } from '../doors/declarations'

export type UiSurfaceRow = {
  name: string
  parent_surface_name: string | null
  id: string
  organization_id: string
  published_to_web: boolean
  created_by: string | null
  created_at: string
  deleted_at: string | null
}

export const ui_surface: TableDoor<UiSurfaceRow, Partial<UiSurfaceRow> & Pick<UiSurfaceRow, 'name'>> = {
  schema: 'ui',
  name: 'ui_surface',
  kind: 'table',
  type: 'entity',
  pk: ['name'],
  org: { rule: 'binding' },
  versioned: false,
  softDelete: true,
  archive: null,
  readOnly: false,
  deletesRefused: false,
  readOnlyColumns: [],
  listScope: 'organization',
  realtime: false,
  createdBy: true,
  anonRead: false,
}

export type UiSurfaceActionRow = {
  id: string
  surface_name: string
  surface_id: string | null
  organization_id: string
  name: string
  label: string | null
  description: string | null
  category: string
  input: unknown
  output: unknown
  runs: string
  target: string | null
  triggered_by: readonly string[]
  policy: string | null
  updates_value: string | null
  item_type: string | null
  sort_order: number
  declared_by: string | null
  code_ref: string | null
  created_by: string | null
  created_at: string
  deleted_at: string | null
}

export const ui_surface_action: TableDoor<UiSurfaceActionRow, Partial<UiSurfaceActionRow> & Pick<UiSurfaceActionRow, 'surface_name' | 'name' | 'runs'>> = {
  schema: 'ui',
  name: 'ui_surface_action',
  kind: 'table',
  type: null,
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
  anonRead: false,
}

export const save_applet_surface: FunctionDoor<
  {
    p_applet_id: string | null
  },
  string | null
> = {
  schema: 'ui',
  name: 'save_applet_surface',
  roles: ['authenticated', 'service_role'],
  registered: true,
}
