// Written by `npm run generate doors` from the database. Do not edit.

import type { FunctionDoor } from '../doors/declarations'

export const agg_calendar: FunctionDoor<
  {
    p_organization_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'agg_calendar',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const anon_token_issue: FunctionDoor<
  {
    p_organization_id: string | null
    p_mode: string | null
    p_allowed_origins: readonly string[] | null
    p_form_id: string | null
    p_saved_view_id: string | null
    p_record_id: string | null
    p_expires_at: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'anon_token_issue',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const anon_token_verify: FunctionDoor<
  {
    p_secret: string | null
    p_origin: string | null
    p_required_mode: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'anon_token_verify',
  roles: ['anon', 'authenticated', 'service_role'],
  registered: true,
}

export const applicable_fields: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_record_type?: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'applicable_fields',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const button_press: FunctionDoor<
  {
    p_organization_id: string | null
    p_record_id: string | null
    p_field_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'button_press',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const capture_submit: FunctionDoor<
  {
    p_organization_id: string | null
    p_sheet_id: string | null
    p_client_key: string | null
    p_payload: unknown
    p_files: unknown
    p_device: unknown
    p_captured_at: string | null
    p_location: unknown
  },
  unknown
> = {
  schema: 'custom',
  name: 'capture_submit',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const computed_provenance: FunctionDoor<
  {
    p_organization_id: string | null
    p_record_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'computed_provenance',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const context_archived_types: FunctionDoor<
  {
    p_organization_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'context_archived_types',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const context_item_archive: FunctionDoor<
  {
    p_item_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'context_item_archive',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const context_item_restore: FunctionDoor<
  {
    p_item_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'context_item_restore',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const context_item_write: FunctionDoor<
  {
    p_item_id: string | null
    p_scope_type_id: string | null
    p_spec: unknown
  },
  unknown
> = {
  schema: 'custom',
  name: 'context_item_write',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const context_items: FunctionDoor<
  {
    p_scope_type_ids: readonly string[] | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'context_items',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const context_scope_archive: FunctionDoor<
  {
    p_scope_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'context_scope_archive',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const context_scope_restore: FunctionDoor<
  {
    p_scope_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'context_scope_restore',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const context_scope_write: FunctionDoor<
  {
    p_organization_id: string | null
    p_scope_id: string | null
    p_type_id: string | null
    p_spec: unknown
  },
  unknown
> = {
  schema: 'custom',
  name: 'context_scope_write',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const context_scopes: FunctionDoor<
  {
    p_scope_ids: readonly string[] | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'context_scopes',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const context_tree: FunctionDoor<
  {
    p_organization_ids: readonly string[] | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'context_tree',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const context_tree_search: FunctionDoor<
  {
    p_organization_ids: readonly string[] | null
    p_query: string | null
    p_limit: number | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'context_tree_search',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const context_tree_type_scopes: FunctionDoor<
  {
    p_scope_type_id: string | null
    p_offset: number | null
    p_limit: number | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'context_tree_type_scopes',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const context_tree_types: FunctionDoor<
  {
    p_organization_ids: readonly string[] | null
    p_with_counts: boolean | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'context_tree_types',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const context_type_archive: FunctionDoor<
  {
    p_type_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'context_type_archive',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const context_type_restore: FunctionDoor<
  {
    p_type_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'context_type_restore',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const context_type_write: FunctionDoor<
  {
    p_organization_id: string | null
    p_type_id: string | null
    p_spec: unknown
  },
  unknown
> = {
  schema: 'custom',
  name: 'context_type_write',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const context_value_write: FunctionDoor<
  {
    p_payload: unknown
  },
  unknown
> = {
  schema: 'custom',
  name: 'context_value_write',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const context_values: FunctionDoor<
  {
    p_scope_ids: readonly string[] | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'context_values',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const data_home: FunctionDoor<
  {
    p_include_platform_tables?: boolean | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'data_home',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const entity_table: FunctionDoor<
  {
    p_token: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'entity_table',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const field_declare: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_spec: unknown
  },
  string | null
> = {
  schema: 'custom',
  name: 'field_declare',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const field_declare_many: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_specs: unknown
  },
  unknown
> = {
  schema: 'custom',
  name: 'field_declare_many',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const field_kernel_id: FunctionDoor<
  Record<string, never>,
  string | null
> = {
  schema: 'custom',
  name: 'field_kernel_id',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const field_options: FunctionDoor<
  {
    p_organization_id: string | null
    p_field_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'field_options',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const field_update: FunctionDoor<
  {
    p_organization_id: string | null
    p_field_id: string | null
    p_patch: unknown
  },
  unknown
> = {
  schema: 'custom',
  name: 'field_update',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const form_declare: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_title: string | null
    p_questions: unknown
    p_presentation: unknown
    p_submission_cap: number | null
    p_quarantine_rule_id: string | null
    p_notify_rule_id: string | null
    p_form_id: string | null
    p_slug: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'form_declare',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const grid_layout: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_view_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'grid_layout',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const io_comments: FunctionDoor<
  {
    p_organization_id: string | null
    p_record_id: string | null
    p_include_resolved?: boolean | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'io_comments',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const io_import_begin: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_format: string | null
    p_source_name: string | null
    p_source_columns: readonly string[] | null
    p_file_hash: string | null
    p_policy: unknown
    p_dedupe_key: string | null
    p_file_bytes: number | null
    p_force: boolean | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'io_import_begin',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const io_import_declare_columns: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_rows: unknown
    p_mapping: unknown
  },
  unknown
> = {
  schema: 'custom',
  name: 'io_import_declare_columns',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const io_import_finish: FunctionDoor<
  {
    p_organization_id: string | null
    p_import_id: string | null
    p_unmapped: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'io_import_finish',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const io_import_plan: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_columns: unknown
  },
  unknown
> = {
  schema: 'custom',
  name: 'io_import_plan',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const io_import_report: FunctionDoor<
  {
    p_organization_id: string | null
    p_import_id: string | null
    p_state: string | null
    p_limit: number | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'io_import_report',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const io_import_rows: FunctionDoor<
  {
    p_organization_id: string | null
    p_import_id: string | null
    p_rows: unknown
    p_mapping: unknown
  },
  unknown
> = {
  schema: 'custom',
  name: 'io_import_rows',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const io_imports: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_limit: number | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'io_imports',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const link_labels: FunctionDoor<
  {
    p_organization_id: string | null
    p_links: unknown
  },
  unknown
> = {
  schema: 'custom',
  name: 'link_labels',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const migrate_merge: FunctionDoor<
  {
    p_organization_id: string | null
    p_winner_id: string | null
    p_loser_id: string | null
    p_note: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'migrate_merge',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const my_levels: FunctionDoor<
  {
    p_organization_id: string | null
    p_type: string | null
    p_ids: readonly string[] | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'my_levels',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const pick_list_for_selection: FunctionDoor<
  {
    p_list_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'pick_list_for_selection',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const pick_list_get: FunctionDoor<
  {
    p_list_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'pick_list_get',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const pick_list_index: FunctionDoor<
  {
    p_organization_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'pick_list_index',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const pick_list_update: FunctionDoor<
  {
    p_list_id: string | null
    p_list_name: string | null
    p_description: string | null
    p_items: unknown
  },
  unknown
> = {
  schema: 'custom',
  name: 'pick_list_update',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const portal_chart: FunctionDoor<
  {
    p_portal_id: string | null
    p_block: unknown
  },
  unknown
> = {
  schema: 'custom',
  name: 'portal_chart',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const portal_me: FunctionDoor<
  Record<string, never>,
  unknown
> = {
  schema: 'custom',
  name: 'portal_me',
  roles: ['anon', 'authenticated', 'service_role'],
  registered: true,
}

export const portal_owed: FunctionDoor<
  {
    p_organization_id: string | null
    p_portal_id: string | null
    p_record_ids: readonly string[] | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'portal_owed',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const portal_record_files: FunctionDoor<
  {
    p_organization_id: string | null
    p_portal_id: string | null
    p_record_ids: readonly string[] | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'portal_record_files',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const promoted_read: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_field_key: string | null
    p_value: unknown
  },
  unknown
> = {
  schema: 'custom',
  name: 'promoted_read',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const query_record_as_of: FunctionDoor<
  {
    p_organization_id: string | null
    p_record_id: string | null
    p_recorded_at?: string | null
    p_world_on?: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'query_record_as_of',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const query_table_as_of: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_limit: number | null
    p_offset: number | null
    p_recorded_at?: string | null
    p_world_on?: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'query_table_as_of',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const read_record: FunctionDoor<
  {
    p_organization_id: string | null
    p_record_id: string | null
    p_by_id?: boolean | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'read_record',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const read_records: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_limit: number | null
    p_offset: number | null
    p_by_id?: boolean | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'read_records',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const read_records_archived: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_lane: string | null
    p_limit: number | null
    p_offset: number | null
    p_by_id?: boolean | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'read_records_archived',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const read_records_by_ids: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_record_ids: readonly string[] | null
    p_by_id?: boolean | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'read_records_by_ids',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const read_records_in_view_order: FunctionDoor<
  {
    p_organization_id: string | null
    p_view_id: string | null
    p_by_id: boolean | null
    p_limit: number | null
    p_offset: number | null
    p_filter?: unknown
  },
  unknown
> = {
  schema: 'custom',
  name: 'read_records_in_view_order',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const read_records_keyset: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_filter: unknown
    p_search: string | null
    p_sort: unknown
    p_after: unknown
    p_limit: number | null
    p_ids: readonly string[] | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'read_records_keyset',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const read_records_matching: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_filter: unknown
    p_limit: number | null
    p_offset: number | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'read_records_matching',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const read_records_page: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_filter: unknown
    p_search: string | null
    p_sort: unknown
    p_view_id: string | null
    p_limit: number | null
    p_offset: number | null
    p_count?: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'read_records_page',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const record_aggregate: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_group_by: readonly string[] | null
    p_measures: unknown
    p_bucket: unknown
    p_filter: unknown
    p_limit: number | null
    p_compare?: unknown
    p_search?: string | null
    p_time_zone?: string | null
    p_split_multi?: boolean | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'record_aggregate',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const record_aggregate_as_of: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_recorded_at: string | null
    p_measure: string | null
    p_field_key: string | null
    p_group_by: string | null
    p_match: unknown
  },
  unknown
> = {
  schema: 'custom',
  name: 'record_aggregate_as_of',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const record_change_actions: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'record_change_actions',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const record_change_many: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_changes: unknown
  },
  unknown
> = {
  schema: 'custom',
  name: 'record_change_many',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const record_delete: FunctionDoor<
  {
    p_organization_id: string | null
    p_record_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'record_delete',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const record_headers: FunctionDoor<
  {
    p_organization_id: string | null
    p_ids: readonly string[] | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'record_headers',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const record_history: FunctionDoor<
  {
    p_organization_id: string | null
    p_record_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'record_history',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const record_page_bundle: FunctionDoor<
  {
    p_organization_id: string | null
    p_record_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'record_page_bundle',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const record_place: FunctionDoor<
  {
    p_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'record_place',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const record_restore: FunctionDoor<
  {
    p_organization_id: string | null
    p_record_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'record_restore',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const record_table: FunctionDoor<
  {
    p_organization_id: string | null
    p_record_id: string | null
  },
  string | null
> = {
  schema: 'custom',
  name: 'record_table',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const record_update: FunctionDoor<
  {
    p_organization_id: string | null
    p_record_id: string | null
    p_patch: unknown
    p_expected_version?: number | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'record_update',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const record_update_adding_choices: FunctionDoor<
  {
    p_organization_id: string | null
    p_record_id: string | null
    p_patch: unknown
    p_add: unknown
    p_expected_version?: number | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'record_update_adding_choices',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const record_values_versioned: FunctionDoor<
  {
    p_organization_id: string | null
    p_record_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'record_values_versioned',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const record_write: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_data: unknown
  },
  string | null
> = {
  schema: 'custom',
  name: 'record_write',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const record_write_graph: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_parent: unknown
    p_edges: unknown
    p_children: unknown
  },
  unknown
> = {
  schema: 'custom',
  name: 'record_write_graph',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const record_write_many: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_rows: unknown
  },
  unknown
> = {
  schema: 'custom',
  name: 'record_write_many',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const records_limits: FunctionDoor<
  {
    p_organization_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'records_limits',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const relation_names_match: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_names: readonly string[] | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'relation_names_match',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const relation_targets: FunctionDoor<
  {
    p_organization_id: string | null
    p_record_id: string | null
    p_via_key: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'relation_targets',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const relation_words_many: FunctionDoor<
  {
    p_organization_id: string | null
    p_field_id: string | null
    p_record_ids: readonly string[] | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'relation_words_many',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const relation_words_with_icons_many: FunctionDoor<
  {
    p_organization_id: string | null
    p_field_id: string | null
    p_record_ids: readonly string[] | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'relation_words_with_icons_many',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const reverse_columns: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'reverse_columns',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const reverse_links_many: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_field_id: string | null
    p_record_ids: readonly string[] | null
    p_limit: number | null
    p_offset: number | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'reverse_links_many',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const reverse_links_many_fields: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_field_ids: readonly string[] | null
    p_record_ids: readonly string[] | null
    p_limit: number | null
    p_offset: number | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'reverse_links_many_fields',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const row_actions: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'row_actions',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const rule_members_visible: FunctionDoor<
  {
    p_organization_id: string | null
    p_rule_id: string | null
    p_limit: number | null
    p_offset: number | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'rule_members_visible',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const similar_built_in: FunctionDoor<
  {
    p_name: string | null
    p_columns: readonly string[] | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'similar_built_in',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const store_is_open: FunctionDoor<
  {
    p_organization_id: string | null
  },
  boolean | null
> = {
  schema: 'custom',
  name: 'store_is_open',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const table_create: FunctionDoor<
  {
    p_organization_id: string | null
    p_spec: unknown
    p_fields: unknown
  },
  unknown
> = {
  schema: 'custom',
  name: 'table_create',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const table_decorations: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'table_decorations',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const table_duplicate: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_name: string | null
    p_with_records: boolean | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'table_duplicate',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const table_duplicate_continue: FunctionDoor<
  {
    p_table_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'table_duplicate_continue',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const table_ensure: FunctionDoor<
  {
    p_organization_id: string | null
    p_spec: unknown
  },
  unknown
> = {
  schema: 'custom',
  name: 'table_ensure',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const table_find: FunctionDoor<
  {
    p_organization_id: string | null
    p_slug: string | null
    p_name: string | null
    p_kept_for?: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'table_find',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const table_find_many: FunctionDoor<
  {
    p_organization_ids: readonly string[] | null
    p_slug: string | null
    p_kept_for: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'table_find_many',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const table_home: FunctionDoor<
  {
    p_table_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'table_home',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const table_kernel_id: FunctionDoor<
  Record<string, never>,
  string | null
> = {
  schema: 'custom',
  name: 'table_kernel_id',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const table_kind_facts: FunctionDoor<
  {
    p_table_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'table_kind_facts',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const table_map_list_fields: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_ids: readonly string[] | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'table_map_list_fields',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const table_move: FunctionDoor<
  {
    p_table_id: string | null
    p_to_organization_id: string | null
    p_expected_version: number | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'table_move',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const table_page_bundle: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_view_id?: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'table_page_bundle',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const table_restore: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_chunk: number | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'table_restore',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const table_row_counts: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_ids: readonly string[] | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'table_row_counts',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const table_row_defaults_apply: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
    p_after: number | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'table_row_defaults_apply',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const table_used_by: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'table_used_by',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const tables_live_where: FunctionDoor<
  {
    p_table_ids: readonly string[] | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'tables_live_where',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const view_look_read: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'view_look_read',
  roles: ['authenticated', 'service_role'],
  registered: true,
}

export const views: FunctionDoor<
  {
    p_organization_id: string | null
    p_table_id: string | null
  },
  unknown
> = {
  schema: 'custom',
  name: 'views',
  roles: ['authenticated', 'service_role'],
  registered: true,
}
