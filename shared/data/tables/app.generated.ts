// Written by `npm run generate doors` from the database. Do not edit.

import type { FunctionDoor, TableDoor } from '../doors/declarations'

export type DefinitionRow = {
  id: string
  organization_id: string
  project_id: string | null
  task_id: string | null
  slug: string | null
  name: string
  tagline: string | null
  description: string | null
  category: string | null
  tags: readonly string[] | null
  component_language: string | null
  layout_config: unknown
  styling_config: unknown
  app_kind: string | null
  shared_context_policies: unknown
  preview_image_url: string | null
  favicon_url: string | null
  status: string
  is_featured: boolean | null
  is_verified: boolean | null
  rate_limit_per_ip: number | null
  rate_limit_window_hours: number | null
  rate_limit_authenticated: number | null
  version: number
  pinned_version: number | null
  total_executions: number | null
  total_tokens_used: number | null
  total_cost: number | null
  unique_users_count: number | null
  success_rate: number | null
  avg_execution_time_ms: number | null
  last_execution_at: string | null
  created_at: string
  updated_at: string
  published_at: string | null
  search_tsv: string | null
  visibility: string
  deleted_at: string | null
  published_to_web: boolean
  files: unknown
  entry: string | null
  pages: unknown
  mandates: unknown
  sources: unknown
  parent_applet_id: string | null
  scope: unknown
  created_by: string | null
  updated_by: string | null
}

export const definition: TableDoor<DefinitionRow, Partial<DefinitionRow> & Pick<DefinitionRow, 'name'>> = {
  schema: 'app',
  name: 'definition',
  kind: 'table',
  type: 'entity',
  pk: ['id'],
  org: { rule: 'binding' },
  versioned: false,
  softDelete: true,
  archive: null,
  readOnly: false,
  deletesRefused: false,
  readOnlyColumns: [],
  listScope: 'organization',
  realtime: true,
  createdBy: true,
  anonRead: true,
  anonColumns: ['id', 'organization_id', 'project_id', 'task_id', 'slug', 'name', 'tagline', 'description', 'category', 'tags', 'component_language', 'layout_config', 'styling_config', 'app_kind', 'shared_context_policies', 'preview_image_url', 'favicon_url', 'status', 'is_featured', 'is_verified', 'rate_limit_per_ip', 'rate_limit_window_hours', 'rate_limit_authenticated', 'version', 'pinned_version', 'total_executions', 'total_tokens_used', 'total_cost', 'unique_users_count', 'success_rate', 'avg_execution_time_ms', 'last_execution_at', 'created_at', 'updated_at', 'published_at', 'search_tsv', 'visibility', 'deleted_at', 'published_to_web', 'files', 'entry', 'pages', 'mandates', 'sources', 'parent_applet_id', 'scope'],
}

export const applet_kind: FunctionDoor<
  {
    p_applet_id: string | null
    p_kind: string | null
    p_platform: string | null
  },
  unknown
> = {
  schema: 'app',
  name: 'applet_kind',
  roles: ['anon', 'authenticated', 'service_role'],
  registered: true,
}

export const applet_public_row: FunctionDoor<
  {
    p_applet_id: string | null
    p_alias: string | null
    p_id: string | null
  },
  unknown
> = {
  schema: 'app',
  name: 'applet_public_row',
  roles: ['anon', 'authenticated', 'service_role'],
  registered: true,
}

export const applet_public_rows: FunctionDoor<
  {
    p_applet_id: string | null
    p_alias: string | null
    p_query: unknown
  },
  unknown
> = {
  schema: 'app',
  name: 'applet_public_rows',
  roles: ['anon', 'authenticated', 'service_role'],
  registered: true,
}

export const applet_public_totals: FunctionDoor<
  {
    p_door: unknown
    p_group_by: readonly string[] | null
    p_measures: unknown
    p_bucket: unknown
    p_filter: unknown
    p_limit: number | null
    p_split_multi?: boolean | null
  },
  unknown
> = {
  schema: 'app',
  name: 'applet_public_totals',
  roles: ['anon', 'authenticated', 'service_role'],
  registered: true,
}

export const applet_visitor_tables: FunctionDoor<
  {
    p_applet_id: string | null
    p_organization_id?: string | null
  },
  unknown
> = {
  schema: 'app',
  name: 'applet_visitor_tables',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const guest_save_status: FunctionDoor<
  Record<string, never>,
  unknown
> = {
  schema: 'app',
  name: 'guest_save_status',
  roles: ['authenticated', 'service_role'],
  registered: true,
}
