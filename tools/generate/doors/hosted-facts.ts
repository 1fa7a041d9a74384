// What the hosted platform declares and the local database's catalog cannot tell.
import type { DatabaseRole, TableDoor } from '@quendal/data/doors/declarations'
import type { DatabaseFunction } from './catalog'

type TableFacts = Partial<Pick<TableDoor, 'type' | 'org' | 'versioned' | 'listScope' | 'readOnly' | 'deletesRefused'>>

/** A relation that is not named here has no type, and belongs to the organization in its `organization_id`. */
export const TABLE_FACTS: Readonly<Record<string, TableFacts>> = {
  // Its version counts releases, and guards no write.
  'app.definition': { type: 'entity', versioned: false, listScope: 'organization' },
  'content_ir.kind_component': { type: 'detail' },
  'content_ir.kind_component_layer': { listScope: 'mine' },
  'content_ir.kind_definition': { type: 'reference', listScope: 'organization' },
  'content_ir.kind_edge': { type: 'detail' },
  'content_ir.kind_example': { type: 'detail' },
  'iam.memberships': { type: 'system', listScope: 'mine' },
  'iam.organization_choices': { type: 'system', listScope: 'mine' },
  'iam.organizations': { type: 'system', listScope: 'organization' },
  'platform.association_anchors': { type: 'detail' },
  'platform.associations': { type: 'system', listScope: 'mine' },
  'platform.entity_types': { type: 'system', listScope: 'organization' },
  'platform.note_documents': { type: 'entity', listScope: 'mine' },
  'platform.orvek_action_ledger': { type: 'ledger' },
  'projects.projects': { type: 'entity', listScope: 'organization' },
  'projects.tasks': { type: 'entity', listScope: 'organization' },
  'ui.ui_surface': { type: 'entity', listScope: 'organization' },
}

export const UNREGISTERED_FUNCTIONS: ReadonlySet<string> = new Set([
  'platform.entity_archive',
  'platform.entity_get',
  'platform.entity_insert',
  'platform.entity_list_scoped',
  'platform.entity_unarchive',
  'platform.entity_update',
  'platform.knob_resolve',
  'projects.tasks_listed',
])

const MEMBERS: readonly DatabaseRole[] = ['authenticated', 'service_role']
const WRITE = { writes: true, returnsSet: false }
const LIST = { writes: false, returnsSet: true }

/** Declared without types while the local platform lacks them. Once it has one, its line here must go. */
export const HOSTED_ONLY_FUNCTIONS: readonly DatabaseFunction[] = [
  { schema: 'platform', name: 'cmt_add', roles: MEMBERS, ...WRITE },
  { schema: 'platform', name: 'cmt_delete', roles: MEMBERS, ...WRITE },
  { schema: 'platform', name: 'cmt_edit', roles: MEMBERS, ...WRITE },
  { schema: 'platform', name: 'cmt_list_admin', roles: ['authenticated'], ...LIST },
  { schema: 'platform', name: 'cmt_mention_candidates', roles: MEMBERS, ...LIST },
  { schema: 'platform', name: 'cmt_mention_notify', roles: MEMBERS, ...WRITE },
  { schema: 'platform', name: 'cmt_resolve', roles: MEMBERS, ...WRITE },
  { schema: 'projects', name: 'tasks_listed', roles: MEMBERS, ...LIST },
  { schema: 'public', name: 'ues_set', roles: MEMBERS, ...WRITE },
]
