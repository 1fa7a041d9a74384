// Written by `npm run generate doors` from the database. Do not edit.

/** A relation's state columns: `d` is deleted_at, `a` archived_at, `f` is_archived. */
export const EMBED_ARCHIVE_STATES: ReadonlyMap<string, string> = new Map<string, string>([
  ['associations', 'd'],
  ['memberships', 'd'],
  ['organizations', 'a'],
  ['projects', 'd'],
])

/** By `<parent>><embedded relation>`: `n` brings many rows for each parent. */
export const EMBED_CARDINALITY: ReadonlyMap<string, string> = new Map<string, string>([
  ['iam.memberships>organizations', '1'],
  ['iam.organization_choices>organizations', '1'],
  ['iam.organizations>associations', 'n'],
  ['iam.organizations>memberships', 'n'],
  ['iam.organizations>organization_choices', 'n'],
  ['iam.organizations>orvek_action_ledger', 'n'],
  ['iam.organizations>projects', 'n'],
  ['platform.associations>organizations', '1'],
  ['platform.orvek_action_ledger>organizations', '1'],
  ['projects.projects>organizations', '1'],
])
