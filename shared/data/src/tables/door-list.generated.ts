// Written by `npm run generate doors` from the database. Do not edit.

/** The functions of the record store, schema `custom`. */
export const STORE_DOOR_NAMES: readonly string[] = []

const READING_DOORS: readonly string[] = [
  'iam.my_organization_choices',
  'iam.my_orgs',
  'iam.org_business_numbers',
  'iam.org_section_resolve',
  'iam.org_sections_list',
  'iam.org_space_look',
  'platform.cmt_list',
  'platform.cmt_list_admin',
  'platform.cmt_mention_candidates',
  'platform.entity_columns',
  'platform.entity_get',
  'platform.entity_list_scoped',
  'platform.knob_resolve',
  'platform.my_marks',
  'public.mbr_for_user',
]

/** True unless the database marks the function stable or immutable. An unknown function may write. */
export const doorWrites = (schema: string, name: string) => !READING_DOORS.includes([schema, name].join('.'))
