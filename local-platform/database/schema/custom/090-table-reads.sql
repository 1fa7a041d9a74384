create function custom.table_kernel_id() returns uuid language sql immutable return store.table_kernel_id();

create function custom.field_kernel_id() returns uuid language sql immutable return store.field_kernel_id();

create function store.organization(p_organization_id uuid) returns iam.organizations language sql stable
begin atomic
  select private.require_member(p_organization_id);
  select * from iam.organizations where id = p_organization_id;
end;

create function custom.store_is_open(p_organization_id uuid) returns boolean language plpgsql stable as $$
begin
  if (store.organization(p_organization_id)).archived_at is not null then
    raise 'This organization is archived.'
      using detail = jsonb_build_object('archived_organization_id', p_organization_id);
  end if;
  return true;
end $$;

create function custom.records_limits(p_organization_id uuid) returns jsonb language sql stable
  return coalesce((store.organization(p_organization_id)).settings -> 'records_limits', '{}');

create function custom.agg_calendar(p_organization_id uuid) returns jsonb language sql stable
return (
  select jsonb_build_object('week_start', coalesce(settings -> 'week_start', '1'), 'time_zone', settings -> 'time_zone')
  from store.organization(p_organization_id));

-- `*` asks for the fields of every record type; no type, for those that every record has. Clients get the fields that
-- they are shown, without choices: their documents hold none.
create function custom.applicable_fields(p_organization_id uuid, p_table_id uuid, p_record_type text default null)
returns jsonb language plpgsql stable as $$
begin
  if store.is_only_client(p_organization_id) then
    perform store.require_client_table(p_table_id);
    return (
      select coalesce(jsonb_agg(jsonb_build_object('id', field -> 'id', 'organization_id', p_organization_id,
        'data', field - 'id')), '[]')
      from jsonb_array_elements(store.client_fields(p_table_id)) field);
  end if;
  perform store.table_in(p_organization_id, p_table_id);
  return (
    select coalesce(jsonb_agg(jsonb_build_object('id', field -> 'id', 'organization_id', p_organization_id,
      'data', field - 'id' || case when field ->> 'type' = 'list' then jsonb_build_object('public_choices', (
        select coalesce(jsonb_agg(jsonb_build_object('key', choice -> 'id', 'label', choice -> 'label')), '[]')
        from jsonb_array_elements(custom.field_options(p_organization_id, (field ->> 'id')::uuid)) choice
        where choice -> 'retired' = 'false')) else '{}' end)), '[]')
    from jsonb_array_elements(store.fields_of(p_table_id)) field
    where p_record_type = '*' or store.items(field -> 'applies_to_types') = '[]'
      or field -> 'applies_to_types' ? p_record_type);
end $$;

create function store.kind_facts(p_table store.records, p_fields jsonb) returns jsonb language sql stable
return jsonb_build_object('id', p_table.id, 'name', p_table.data -> 'name',
  'title_field', p_table.data -> 'title_field', 'fields', p_fields,
  'row_kind', p_table.data -> 'row_kind', 'kind_binding', p_table.data -> 'kind_binding');

-- Null unless the caller knows the table as a client alone.
create function store.client_kind_facts(p_table_id uuid) returns jsonb language sql stable security definer
return (
  select store.kind_facts(home, store.client_fields(p_table_id)) from store.records home
  where id = p_table_id and store.is_only_client(organization_id)
    and id in (select table_id from store.client_tables()));

create function custom.table_kind_facts(p_table_id uuid) returns jsonb language sql stable
return coalesce(store.client_kind_facts(p_table_id),
  (select store.kind_facts(home, store.fields_of(p_table_id)) from store.table_in(null, p_table_id) home));

create function custom.table_find_many(p_organization_ids uuid[], p_slug text, p_kept_for text)
returns jsonb language sql stable
return (
  select coalesce(jsonb_agg(jsonb_build_object('organization_id', id) || case when id in (select iam.my_orgs())
    then jsonb_build_object('table', custom.table_find(id, p_slug, null, p_kept_for))
    else '{"refused": true, "code": "42501", "message": "You are not a member of this organization."}' end), '[]')
  from unnest(p_organization_ids) id);

create function custom.table_row_counts(p_organization_id uuid, p_table_ids uuid[]) returns jsonb language sql stable
return (
  select coalesce(jsonb_agg(jsonb_build_object('table_id', id,
    'visible_rows', store.readable_count(p_organization_id, id))), '[]')
  from store.rows_of(p_organization_id, store.table_kernel_id(), p_table_ids));

create function custom.table_map_list_fields(p_organization_id uuid, p_table_ids uuid[])
returns jsonb language sql stable
return (
  select coalesce(jsonb_agg(jsonb_build_object('table_id', seen.id, 'field_id', field -> 'id',
    'field_key', field -> 'key',
    'field_label', field -> 'label', 'field_type', field -> 'type', 'options_table_id', store.choices_table_of(field),
    'field_sort', field -> 'sort')), '[]')
  from store.rows_of(p_organization_id, store.table_kernel_id(), p_table_ids) seen,
    jsonb_array_elements(store.fields_of(seen.id)) field);

-- This platform has no older store.
create function custom.tables_live_where(p_table_ids uuid[]) returns jsonb language sql stable
return (
  select coalesce(jsonb_agg(jsonb_build_object('table_id', id, 'lives_in', 'record')
    order by array_position(p_table_ids, id)), '[]')
  from store.records where table_id = store.table_kernel_id() and id = any (p_table_ids));

create function custom.data_home(p_include_platform_tables boolean default false) returns jsonb language sql stable
return (
  select jsonb_build_object('tables', coalesce(jsonb_agg(jsonb_build_object(
    'table_id', t.id, 'table_name', t.data -> 'name', 'organization_id', o.id, 'organization_name', o.name,
    'kind', coalesce(t.data ->> 'kind', 'table'), 'created_by_name', store.member_name(t.created_by),
      'created_at', t.created_at,
    'updated_at', t.updated_at, 'platform_owned', t.data @> '{"kept_by_the_app": true}',
    'kept_by_the_app', t.data @> '{"kept_by_the_app": true}', 'kept_for', t.data -> 'kept_for',
      'work_kind', t.data -> 'work_kind',
    'slug', t.data -> 'slug', 'used_in_table_id', t.data -> 'used_in_table_id') order by t.data ->> 'name'), '[]'))
  from store.records t join iam.organizations o on o.id = t.organization_id
  where t.table_id = store.table_kernel_id() and t.deleted_at is null and o.archived_at is null
    and (p_include_platform_tables or not (t.data @> '{"kept_by_the_app": true}' or t.data ? 'kept_for')));

create function custom.entity_table(p_token text) returns jsonb language sql stable
  return (select to_jsonb(entity) from platform.entity_types entity where token = p_token);

-- One of the same name, or one that has at least three of the columns and most of them.
create function custom.similar_built_in(p_name text, p_columns text[]) returns jsonb language sql stable
return (
  select jsonb_build_object('builtin', token, 'label_plural', label || 's')
  from platform.entity_types, lateral (
    select count(*) as shared from private.entity_columns(token)
    where key in (select store.key_of(name) from unnest(p_columns) name)) alike
  where store.key_of(p_name) in (token, table_name) or (shared >= 3 and shared * 2 > cardinality(p_columns))
  order by shared desc limit 1);

create function custom.views(p_organization_id uuid, p_table_id uuid) returns jsonb language sql stable
begin atomic
  select store.table_in(p_organization_id, p_table_id);
  select coalesce(jsonb_agg(jsonb_build_object('view_id', id, 'name', name, 'filters', filters, 'sort', sort)
    order by name), '[]')
  from store.views where table_id = p_table_id and kind = 'view';
end;

-- How a table is shown, and what it offers to do, are members of its own document.
create function store.table_member(p_organization_id uuid, p_table_id uuid, p_name text, p_default jsonb)
returns jsonb language sql stable
  return coalesce((store.table_in(p_organization_id, p_table_id)).data -> p_name, p_default);

create function custom.view_look_read(p_organization_id uuid, p_table_id uuid) returns jsonb language sql stable
  return store.table_member(p_organization_id, p_table_id, 'view_look', '{}');

create function custom.table_decorations(p_organization_id uuid, p_table_id uuid) returns jsonb language sql stable
  return store.table_member(p_organization_id, p_table_id, 'decorations', '[]');

create function custom.row_actions(p_organization_id uuid, p_table_id uuid) returns jsonb language sql stable
  return store.table_member(p_organization_id, p_table_id, 'row_actions', '[]');

create function custom.record_change_actions(p_organization_id uuid, p_table_id uuid) returns jsonb language sql stable
  return store.table_member(p_organization_id, p_table_id, 'change_actions', '[]');

create function custom.grid_layout(p_organization_id uuid, p_table_id uuid, p_view_id uuid)
returns jsonb language sql stable
return store.table_member(p_organization_id, p_table_id, 'grid_layout', '{}')
  || coalesce((select layout from store.views where id = p_view_id and table_id = p_table_id), '{}');
