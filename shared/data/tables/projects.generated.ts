// Written by `npm run generate doors` from the database. Do not edit.

import type { FunctionDoor, TableDoor } from '../doors/declarations'

export type ProjectsRow = {
  id: string
  organization_id: string
  name: string
  slug: string | null
  description: string | null
  status: string
  priority: number | null
  tags: readonly string[]
  settings: unknown
  start_date: string | null
  target_date: string | null
  version: number
  created_by: string | null
  created_at: string
  updated_by: string | null
  updated_at: string
  deleted_at: string | null
}

export const projects: TableDoor<ProjectsRow, Partial<ProjectsRow> & Pick<ProjectsRow, 'name'>> = {
  schema: 'projects',
  name: 'projects',
  kind: 'table',
  type: 'entity',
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
  anonRead: false,
}

export type TasksRow = {
  id: string
  organization_id: string
  project_id: string | null
  parent_task_id: string | null
  title: string
  description: string | null
  status: string
  created_by: string | null
  created_at: string
  deleted_at: string | null
}

export const tasks: TableDoor<TasksRow, Partial<TasksRow> & Pick<TasksRow, 'title'>> = {
  schema: 'projects',
  name: 'tasks',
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
  realtime: false,
  createdBy: true,
  anonRead: false,
}

export const tasks_listed: FunctionDoor<
  Record<string, unknown>,
  Record<string, unknown>[]
> = {
  schema: 'projects',
  name: 'tasks_listed',
  roles: ['authenticated', 'service_role'],
  registered: false,
  returnsSet: true,
}
