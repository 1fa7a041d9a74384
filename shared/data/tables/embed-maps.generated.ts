// Written by `npm run generate doors` from the database. Do not edit.

/** A relation's state columns: `d` is deleted_at, `a` archived_at, `f` is_archived. */
export const EMBED_ARCHIVE_STATES: ReadonlyMap<string, string> = new Map<string, string>([
  ['associations', 'd'],
  ['kind_component', 'd'],
  ['kind_component_layer', 'd'],
  ['kind_definition', 'd'],
  ['kind_edge', 'd'],
  ['kind_example', 'd'],
  ['memberships', 'd'],
  ['organizations', 'a'],
  ['projects', 'd'],
])

/** By `<parent>><embedded relation>`: `n` brings many rows for each parent. */
export const EMBED_CARDINALITY: ReadonlyMap<string, string> = new Map<string, string>([
  ['content_ir.kind_component>kind_definition', '1'],
  ['content_ir.kind_component>organizations', '1'],
  ['content_ir.kind_component_layer>organizations', '1'],
  ['content_ir.kind_definition>kind_component', 'n'],
  ['content_ir.kind_definition>kind_edge', 'n'],
  ['content_ir.kind_definition>kind_example', 'n'],
  ['content_ir.kind_definition>organizations', '1'],
  ['content_ir.kind_edge>kind_definition', '1'],
  ['content_ir.kind_edge>organizations', '1'],
  ['content_ir.kind_example>kind_definition', '1'],
  ['content_ir.kind_example>organizations', '1'],
  ['iam.memberships>organizations', '1'],
  ['iam.organization_choices>organizations', '1'],
  ['iam.organizations>associations', 'n'],
  ['iam.organizations>kind_component', 'n'],
  ['iam.organizations>kind_component_layer', 'n'],
  ['iam.organizations>kind_definition', 'n'],
  ['iam.organizations>kind_edge', 'n'],
  ['iam.organizations>kind_example', 'n'],
  ['iam.organizations>memberships', 'n'],
  ['iam.organizations>organization_choices', 'n'],
  ['iam.organizations>orvek_action_ledger', 'n'],
  ['iam.organizations>projects', 'n'],
  ['platform.associations>organizations', '1'],
  ['platform.orvek_action_ledger>organizations', '1'],
  ['projects.projects>organizations', '1'],
])
