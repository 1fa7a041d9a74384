-- An organization's context. A scope type is a table kept for "context", its scopes are that table's records, and
-- its items are the table's fields beyond a scope's name and description. What else a scope has lies in `_scope`.

create function store.stamps_json(p_record store.records) returns jsonb language sql stable
  return jsonb_build_object('id', p_record.id, 'organization_id', p_record.organization_id, 'version', p_record.version,
    'created_by', p_record.created_by, 'created_at', p_record.created_at, 'updated_at', p_record.updated_at,
      'archived_at', p_record.deleted_at);

create function store.scope_type_json(p_type store.records) returns jsonb language sql stable
  return p_type.data || store.stamps_json(p_type)
    || jsonb_build_object('max_assignments_per_entity', p_type.data -> 'max_assignments');

create function store.scope_json(p_scope store.records) returns jsonb language sql stable
  return coalesce(p_scope.data -> '_scope', '{}') || store.stamps_json(p_scope)
    || jsonb_build_object('scope_type_id', p_scope.table_id, 'name', p_scope.data -> 'name',
      'description', p_scope.data -> 'description');

-- Of the caller's organizations among these, or with null of all of them.
create function store.scope_types(p_organization_ids uuid[], p_archived boolean default false)
returns setof store.records language sql stable
begin atomic
  select * from store.records
  where table_id = store.table_kernel_id() and data ->> 'kept_for' = 'context' and (deleted_at is not null) = p_archived
    and (p_organization_ids is null or organization_id = any (p_organization_ids))
  order by data -> 'sort_order', data ->> 'name';
end;

create function store.scopes(p_organization_ids uuid[]) returns setof store.records language sql stable
begin atomic
  select scope.* from store.scope_types(p_organization_ids) home, store.rows_of(home.organization_id, home.id) seen
    join store.records scope on scope.id = seen.id
  where not seen.locked order by scope.data -> '_scope' -> 'sort_order', scope.data ->> 'name';
end;

create function custom.context_tree_types(p_organization_ids uuid[], p_with_counts boolean)
returns jsonb language sql stable
return (
  select jsonb_build_object('types', coalesce(jsonb_agg(store.scope_type_json(home)
    || jsonb_build_object('scope_count', case when p_with_counts
      then store.readable_count(home.organization_id, home.id) end)), '[]'))
  from store.scope_types(p_organization_ids) home);

create function custom.context_tree(p_organization_ids uuid[]) returns jsonb language sql stable
return custom.context_tree_types(p_organization_ids, false)
  || jsonb_build_object('scopes', array(select store.scope_json(scope) from store.scopes(p_organization_ids) scope));

create function custom.context_tree_type_scopes(p_scope_type_id uuid, p_offset integer, p_limit integer)
returns jsonb language sql stable
return (
  select jsonb_build_object('scopes',
    coalesce((array_agg(store.scope_json(scope)))[p_offset + 1 : p_offset + p_limit], '{}'),
    'total', count(*), 'next_offset', case when count(*) > p_offset + p_limit then p_offset + p_limit end)
  from store.scopes(null) scope where scope.table_id = p_scope_type_id);

create function custom.context_tree_search(p_organization_ids uuid[], p_query text, p_limit integer)
returns jsonb language sql stable
return (
  select jsonb_build_object('scopes', coalesce((array_agg(store.scope_json(scope)))[:p_limit], '{}'), 'total', count(*))
  from store.scopes(p_organization_ids) scope where strpos(lower(scope.data ->> 'name'), lower(p_query)) > 0);

create function custom.context_scopes(p_scope_ids uuid[]) returns jsonb language sql stable
return to_jsonb(array(
  select store.scope_json(scope)
    || jsonb_build_object('scope_type', store.scope_type_json(store.table_in(null, scope.table_id)))
  from store.scopes(null) scope where scope.id = any (p_scope_ids)));

create function custom.context_archived_types(p_organization_id uuid) returns jsonb language sql stable
  return to_jsonb(array(select store.scope_type_json(home)
    from store.scope_types(array[p_organization_id], true) home));

create function custom.context_items(p_scope_type_ids uuid[]) returns jsonb language sql stable
return to_jsonb(array(
  select store.stamps_json(item) || jsonb_build_object('scope_type_id', home.id, 'data', item.data)
  from store.scope_types(null) home join store.records item on item.data ->> 'entity_definition_id' = home.id::text
  where home.id = any (p_scope_type_ids) and item.table_id = store.field_kernel_id() and item.deleted_at is null
    and item.data ->> 'key' not in ('name', 'description')
  order by item.data -> 'sort', item.place));

-- `_set` holds, by key, the version of each value and who set it when.
create function custom.context_values(p_scope_ids uuid[]) returns jsonb language sql stable
return to_jsonb(array(
  select coalesce(seen.document -> '_set' -> key, '{}')
    || jsonb_build_object('scope_id', scope.id, 'context_item_id', item -> 'id', 'field', item,
      'value', seen.document -> key)
  from store.scopes(null) scope, store.seen_record(null, scope.id) seen,
    jsonb_array_elements(custom.context_items(array[scope.table_id])) item,
      jsonb_extract_path_text(item, 'data', 'key') key
  where scope.id = any (p_scope_ids) and seen.document ? key));

-- The scope type, scope or item of this id, if the caller may change it. Nothing else of the store passes.
create function store.context_record(p_id uuid, p_what text, p_even_archived boolean default false)
returns store.records language plpgsql as $$
declare
  stored store.records := store.changeable(null, p_id, p_even_archived);
  type_id text := case p_what when 'type' then p_id::text when 'scope' then stored.table_id::text
    else stored.data ->> 'entity_definition_id' end;
begin
  if not exists (select from store.records where id::text = type_id and data ->> 'kept_for' = 'context') then
    perform private.refuse_missing_record(p_id);
  end if;
  return stored;
end $$;

create function custom.context_type_write(p_organization_id uuid, p_type_id uuid, p_spec jsonb)
returns jsonb language plpgsql as $$
declare
  type_id uuid := p_type_id;
  spec jsonb := p_spec || jsonb_strip_nulls(jsonb_build_object('name',
    coalesce(p_spec -> 'label_plural', p_spec -> 'label_singular')));
begin
  if type_id is null then
    type_id := custom.table_create(p_organization_id, spec || '{"kept_for": "context"}', '[
      {"key": "name", "label": "Name", "required": true, "sort": 0}, {"key": "description", "label": "Description",
        "sort": 1}]') ->> 'table_id';
  else
    perform custom.record_update((store.context_record(type_id, 'type')).organization_id, type_id, spec);
  end if;
  return jsonb_build_object('row', store.scope_type_json(store.table_in(null, type_id)));
end $$;

create function custom.context_scope_write(p_organization_id uuid, p_scope_id uuid, p_type_id uuid, p_spec jsonb)
returns jsonb language plpgsql as $$
declare
  scope_id uuid := p_scope_id;
  further jsonb := p_spec - '{name, description}'::text[];
begin
  if scope_id is null then
    perform store.context_record(p_type_id, 'type');
    scope_id := custom.record_write(p_organization_id, p_type_id, store.without_keys(p_spec, further));
  else
    perform custom.record_update((store.context_record(scope_id, 'scope')).organization_id, scope_id,
      store.without_keys(p_spec, further));
  end if;
  update store.records set data = data || jsonb_build_object('_scope', coalesce(data -> '_scope', '{}') || further)
    where id = scope_id;
  return jsonb_build_object('row', store.scope_json(store.record_in(null, scope_id)));
end $$;

create function custom.context_item_write(p_item_id uuid, p_scope_type_id uuid, p_spec jsonb)
returns jsonb language plpgsql as $$
declare
  kind text := p_spec ->> 'value_type';
  -- A scope's name and description take the first two places.
  field jsonb := p_spec - '{display_name, value_type, fetch_hint, sort_order}'::text[]
    || jsonb_strip_nulls(jsonb_build_object(
    'label', p_spec -> 'display_name', 'sort', (p_spec ->> 'sort_order')::integer + 2,
    'context_policy',
    '{"always": "include", "on_demand": "on_request", "never": "exclude"}'::jsonb -> (p_spec ->> 'fetch_hint')));
begin
  if p_item_id is not null then
    return jsonb_build_object('row',
      custom.field_update((store.context_record(p_item_id, 'item')).organization_id, p_item_id,
      field || jsonb_strip_nulls(jsonb_build_object('type', kind))));
  end if;
  return jsonb_build_object('row', jsonb_build_object('id', custom.field_declare(
    (store.context_record(p_scope_type_id, 'type')).organization_id, p_scope_type_id, field || case
      when kind in ('time', 'color', 'markdown') then jsonb_build_object('format', kind)
      else coalesce('{"object": {"type": "json"}, "array": {"multi": true},
        "reference": {"type": "relation", "multi": true}}'::jsonb -> kind,
        jsonb_build_object('type', coalesce(kind, 'text'))) end)));
end $$;

create function store.set_context_archived(p_id uuid, p_what text, p_archived boolean) returns jsonb language sql
return (
  select case when p_archived then custom.record_delete(organization_id, id)
    else custom.record_restore(organization_id, id) end
  from store.context_record(p_id, p_what, true));

create function custom.context_type_archive(p_type_id uuid) returns jsonb language sql
  return store.set_context_archived(p_type_id, 'type', true);

create function custom.context_type_restore(p_type_id uuid) returns jsonb language sql
  return store.set_context_archived(p_type_id, 'type', false);

create function custom.context_scope_archive(p_scope_id uuid) returns jsonb language sql
  return store.set_context_archived(p_scope_id, 'scope', true);

create function custom.context_scope_restore(p_scope_id uuid) returns jsonb language sql
  return store.set_context_archived(p_scope_id, 'scope', false);

create function custom.context_item_archive(p_item_id uuid) returns jsonb language sql
  return store.set_context_archived(p_item_id, 'item', true);

create function custom.context_item_restore(p_item_id uuid) returns jsonb language sql
  return store.set_context_archived(p_item_id, 'item', false);

-- The one value member of a payload. References come as a fenced block, and are stored as their ids.
create function store.context_value(p_item jsonb, p_payload jsonb) returns jsonb language sql stable
return (
  select case when p_item ->> 'type' = 'relation' and value <> 'null'
    then jsonb_path_query_array(substring(value #>> '{}' from '^```orvek\n(.*)\n```$')::jsonb, '$.items[*].id')
      else value end
  from jsonb_each(p_payload) where starts_with(key, 'value_') limit 1);

-- It answers a refusal in an envelope of its own, and does not raise it.
create function custom.context_value_write(p_payload jsonb) returns jsonb language plpgsql as $$
declare
  scope store.records;
  item jsonb;
  setting jsonb;
begin
  scope := store.context_record((p_payload ->> 'scope_id')::uuid, 'scope');
  item := store.known_field(store.fields_of(scope.table_id), p_payload ->> 'context_item_id');
  setting := jsonb_build_object('version',
    1 + coalesce((scope.data -> '_set' -> (item ->> 'key') ->> 'version')::integer, 0),
    'set_at', now(), 'authored_by', auth.uid(), 'source_type', p_payload -> 'source_type');
  update store.records
  set data = store.patched(organization_id, table_id, id, data,
    jsonb_build_object(item ->> 'key', store.context_value(item, p_payload)))
    || jsonb_build_object('_set', coalesce(data -> '_set', '{}') || jsonb_build_object(item ->> 'key', setting))
  where id = scope.id;
  return jsonb_build_object('ok', true, 'data', setting);
exception when integrity_constraint_violation or data_exception or insufficient_privilege or sqlstate '02000' then
  return jsonb_build_object('ok', false, 'error', jsonb_build_object('message', sqlerrm, 'code',
    '{"23": "invalid_value", "22": "invalid_payload", "42": "forbidden", "02": "not_found"}'::jsonb -> left(sqlstate,
      2)));
end $$;
