// Written by `npm run generate doors` from the database. Do not edit.

import type { FunctionDoor, TableDoor } from '../doors/declarations'

export type MembershipsRow = {
  id: string
  organization_id: string
  user_id: string
  container_type: string
  container_id: string
  role: string
  status: string
  version: number
  created_by: string | null
  created_at: string
  deleted_at: string | null
}

export const memberships: TableDoor<MembershipsRow, Partial<MembershipsRow> & Pick<MembershipsRow, 'user_id' | 'container_id'>> = {
  schema: 'iam',
  name: 'memberships',
  kind: 'table',
  type: 'system',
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

export type OrganizationChoicesRow = {
  user_id: string
  last_active_organization_id: string | null
  startup_organization_id: string | null
}

export const organization_choices: TableDoor<OrganizationChoicesRow, Partial<OrganizationChoicesRow> & Pick<OrganizationChoicesRow, 'user_id'>> = {
  schema: 'iam',
  name: 'organization_choices',
  kind: 'table',
  type: 'system',
  pk: ['user_id'],
  org: { rule: 'none' },
  versioned: false,
  softDelete: false,
  archive: null,
  readOnly: false,
  deletesRefused: false,
  readOnlyColumns: [],
  listScope: 'mine',
  realtime: false,
  createdBy: false,
  anonRead: false,
}

export type OrganizationMemberRow = {
  id: string | null
  organization_id: string | null
  user_id: string | null
  role: string | null
  created_at: string | null
}

export const organization_member: TableDoor<OrganizationMemberRow, Partial<OrganizationMemberRow>> = {
  schema: 'iam',
  name: 'organization_member',
  kind: 'view',
  type: null,
  pk: [],
  org: { rule: 'column' },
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

export type OrganizationsRow = {
  id: string
  name: string
  slug: string
  abbreviation: string | null
  logo_url: string | null
  color: string | null
  settings: unknown
  created_by: string | null
  created_at: string
  archived_at: string | null
}

export const organizations: TableDoor<OrganizationsRow, Partial<OrganizationsRow> & Pick<OrganizationsRow, 'name' | 'slug'>> = {
  schema: 'iam',
  name: 'organizations',
  kind: 'table',
  type: 'system',
  pk: ['id'],
  org: { rule: 'none' },
  versioned: false,
  softDelete: false,
  archive: 'archived_at',
  readOnly: false,
  deletesRefused: false,
  readOnlyColumns: [],
  listScope: 'organization',
  realtime: false,
  createdBy: true,
  anonRead: false,
}

export const company_public_facts: FunctionDoor<
  {
    p_org: string | null
  },
  unknown
> = {
  schema: 'iam',
  name: 'company_public_facts',
  roles: ['anon', 'authenticated', 'service_role'],
  registered: true,
}

export const my_organization_choices: FunctionDoor<
  Record<string, never>,
  unknown
> = {
  schema: 'iam',
  name: 'my_organization_choices',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const my_orgs: FunctionDoor<
  Record<string, never>,
  Array<string>
> = {
  schema: 'iam',
  name: 'my_orgs',
  roles: ['anon', 'authenticated', 'service_role'],
  registered: true,
  returnsSet: true,
}

export const org_business_numbers: FunctionDoor<
  {
    p_org: string | null
  },
  unknown
> = {
  schema: 'iam',
  name: 'org_business_numbers',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const org_identity_of_page: FunctionDoor<
  {
    p_space_id: string | null
    p_as_signed_out: boolean | null
    p_page_id: string | null
    p_needs: readonly string[] | null
  },
  unknown
> = {
  schema: 'iam',
  name: 'org_identity_of_page',
  roles: ['anon', 'authenticated', 'service_role'],
  registered: true,
}

export const org_section_resolve: FunctionDoor<
  {
    p_org: string | null
    p_path: string | null
  },
  unknown
> = {
  schema: 'iam',
  name: 'org_section_resolve',
  roles: ['anon', 'authenticated', 'service_role'],
  registered: true,
}

export const org_sections_list: FunctionDoor<
  {
    p_org: string | null
  },
  unknown
> = {
  schema: 'iam',
  name: 'org_sections_list',
  roles: ['anon', 'authenticated', 'service_role'],
  registered: true,
}

export const org_space_look: FunctionDoor<
  {
    p_slug: string | null
    p_section_path?: string | null
  },
  unknown
> = {
  schema: 'iam',
  name: 'org_space_look',
  roles: ['anon', 'authenticated', 'service_role'],
  registered: true,
}

export const set_last_active_organization: FunctionDoor<
  {
    p_organization_id: string | null
  },
  null
> = {
  schema: 'iam',
  name: 'set_last_active_organization',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const set_startup_organization: FunctionDoor<
  {
    p_organization_id: string | null
  },
  null
> = {
  schema: 'iam',
  name: 'set_startup_organization',
  roles: ['authenticated', 'service_role'],
  registered: true,
}
