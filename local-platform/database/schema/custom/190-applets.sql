-- What applets show of tables to people outside their organization, and the tables that such people fill for themselves.

-- The name of a stored field's kind, as tables are declared with it.
create function store.declared_type(p_field jsonb) returns text language sql immutable
return case p_field ->> 'type'
  when 'text' then case p_field ->> 'format' when 'long' then 'long_text'
    else coalesce('{"email": "email", "phone": "phone", "url": "url", "json": "json"}'::jsonb ->> (p_field ->> 'format'),
      'text') end
  when 'boolean' then 'checkbox'
  when 'range' then coalesce(store.time_kind(p_field), '{"currency": "currency", "percent": "percent"}'::jsonb
    ->> (p_field ->> 'format'), 'number')
  when 'list' then case p_field -> 'multi' when 'true' then 'multi_select' else 'select' end
  when 'relation' then case when p_field -> 'config' ? 'allowed_types' then 'entity_reference' else 'relation' end
end;

create function store.is_sensitive(p_field jsonb) returns boolean language sql immutable
  return coalesce(p_field ->> 'sensitivity' in ('confidential', 'restricted'), false);

-- A source whose rows visitors may see. One that names a table of another organization shows nothing: whoever writes
-- applets for one would else publish what the other keeps.
create function store.public_source(p_applet_id uuid, p_alias text) returns jsonb language sql stable
return (
  select source || jsonb_build_object('name', home.data -> 'name', 'title_field', home.data -> 'title_field',
    'organization_id', home.organization_id)
  from private.open_applet(p_applet_id) applet, jsonb_array_elements(applet.sources) source, store.records home
  where source ->> 'alias' = p_alias and source -> 'visitors' -> 'rows' = 'true'
    and home.id::text = source ->> 'table_id' and home.table_id = store.table_kernel_id()
    and home.organization_id = applet.organization_id and home.deleted_at is null
  limit 1);

-- The fields that the source names for visitors, else all. None that is sensitive.
create function store.public_fields(p_source jsonb) returns jsonb language sql stable
return (
  select coalesce(jsonb_agg(field), '[]') from jsonb_array_elements(store.fields_of((p_source ->> 'table_id')::uuid)) field
  where not store.is_sensitive(field)
    and coalesce(p_source -> 'visitors' -> 'fields' ? (field ->> 'key'), true));

create function store.public_rows(p_table_id uuid, p_keys text[]) returns setof store.seen language sql stable
begin atomic
  select id, organization_id, coalesce((
      select jsonb_object_agg(key, value) from jsonb_each(data) where key = any (p_keys)), '{}'),
    '{}'::jsonb, false, 'visitor', version, place, null::uuid, created_at, updated_at, null::timestamptz, null::uuid
  from store.records where table_id = p_table_id and deleted_at is null order by place;
end;

create function store.public_rows_source(p_source jsonb) returns store.source language sql stable
return (
  select row(format('store.public_rows(%L, %L)', p_source ->> 'table_id',
    array(select field ->> 'key' from jsonb_array_elements(fields) field)), fields)::store.source
  from store.public_fields(p_source) fields);

-- Visitors cannot look up what a link leads to, so each link comes with the name of its record.
create function store.with_link_words(p_document jsonb, p_fields jsonb) returns jsonb language sql stable
return p_document || coalesce((
  select jsonb_object_agg(field ->> 'key', (
    select coalesce(jsonb_agg(jsonb_build_object('id', id, 'label', (
        select far.data ->> store.title_key(home) from store.records far join store.records home on home.id = far.table_id
        where far.id = linked.id and far.deleted_at is null)) order by n), '[]')
    from unnest(store.ids_in(p_document -> (field ->> 'key'))) with ordinality linked (id, n)))
  from jsonb_array_elements(p_fields) field where field ->> 'type' = 'relation' and p_document ? (field ->> 'key')), '{}');

create function store.public_columns(p_fields jsonb) returns jsonb language sql stable
return (
  select coalesce(jsonb_agg(field || case when field ->> 'type' = 'list' then jsonb_build_object('public_choices', (
    select coalesce(jsonb_agg(jsonb_build_object('key', id, 'label', data -> 'name') order by place), '[]')
    from store.records where table_id = store.choices_table_of(field) and deleted_at is null)) else '{}' end), '[]')
  from jsonb_array_elements(p_fields) field);

-- Null where the applet shows no rows to visitors.
create function app.applet_public_rows(p_applet_id uuid, p_alias text, p_query jsonb) returns jsonb
language plpgsql stable security definer as $$
declare
  source jsonb := store.public_source(p_applet_id, p_alias);
  rows store.source := store.public_rows_source(source);
  page jsonb;
begin
  if source is null then
    return null;
  end if;
  page := store.page(rows, coalesce(p_query -> 'filter', '{}'),
    least(coalesce((p_query ->> 'page_size')::integer, 50), 500), 0, null, coalesce(p_query -> 'sort', '[]'),
    (p_query ->> 'after')::jsonb);
  return jsonb_build_object('total', page -> 'total', 'cursor', page ->> 'cursor', 'label', source -> 'name',
    'organization_id', source -> 'organization_id', 'title_field', source -> 'title_field',
    'columns', store.public_columns(rows.fields), 'rows', (
      select coalesce(jsonb_agg(one || jsonb_build_object('document', store.with_link_words(one -> 'document', rows.fields))
        order by n), '[]')
      from jsonb_array_elements(page -> 'rows') with ordinality listed (one, n)));
end $$;

create function app.applet_public_row(p_applet_id uuid, p_alias text, p_id uuid) returns jsonb
language sql stable security definer
return (
  select jsonb_build_object('columns', store.public_columns(fields), 'title_field', source -> 'title_field',
    'organization_id', source -> 'organization_id', 'row', (
      select store.row_json(seen) || jsonb_build_object('document', store.with_link_words(seen.document, fields))
      from store.public_rows((source ->> 'table_id')::uuid,
        array(select field ->> 'key' from jsonb_array_elements(fields) field)) seen
      where seen.id = p_id))
  from store.public_source(p_applet_id, p_alias) source, store.public_fields(source) fields where source is not null);

-- Totals of those rows, as `custom.record_aggregate` gives them to members. `p_door` is `{applet_id, alias}`.
create function app.applet_public_totals(
  p_door jsonb, p_group_by text[], p_measures jsonb, p_bucket jsonb, p_filter jsonb, p_limit integer,
  p_split_multi boolean default false
) returns jsonb language plpgsql stable security definer as $$
declare
  source jsonb := store.public_source((p_door ->> 'applet_id')::uuid, p_door ->> 'alias');
  groups jsonb := store.groups_by_keys(p_group_by)
    || store.items(p_bucket || jsonb_build_object('name', (p_bucket ->> 'key') || '_' || (p_bucket ->> 'by')));
  zone text := appointment.zone_state((source ->> 'organization_id')::uuid) ->> 'zone';
begin
  if source is null then
    return null;
  end if;
  return (
    select coalesce(jsonb_agg(one order by n), '[]')
    from jsonb_array_elements(store.grouped(store.public_rows_source(source), groups, p_measures,
      coalesce(p_filter, '{}'), null, zone, p_split_multi)) with ordinality listed (one, n)
    where n <= coalesce(p_limit, 200));
end $$;

grant execute on function app.applet_public_rows, app.applet_public_row, app.applet_public_totals to anon;

-- The tables that a visitor has in place of an applet's own.
create table store.applet_copies (
  applet_id uuid references app.definition on delete cascade,
  alias text,
  user_id uuid references auth.users on delete cascade,
  table_id uuid not null references store.records on delete cascade,
  primary key (applet_id, alias, user_id)
);
alter table store.applet_copies enable row level security;

-- A field as applets may declare it. Its author could else have it take its choices from any table of the visitor's
-- organization, read the names of all records there, and add others.
create function store.declared_field(p_field jsonb) returns jsonb language sql immutable
return (
  select coalesce(jsonb_object_agg(key, value), '{}') from jsonb_each(p_field)
  where key in ('key', 'label', 'type', 'required', 'multi', 'unit', 'options', 'links_to'));

-- A source's table as applets declare one. A link names the source that it leads to; one that leads out of the applet
-- has nothing to name, and neither has a worked-out field.
create function store.declared_table(p_applet app.definition, p_source jsonb) returns jsonb language sql stable
return coalesce(p_source -> 'new_table' || jsonb_build_object('fields', (
  select coalesce(jsonb_agg(store.declared_field(field) order by n), '[]')
  from jsonb_path_query(p_source, '$.new_table.fields[*]') with ordinality fields (field, n)
  where jsonb_typeof(field) = 'object')), (
  select jsonb_build_object('name', home.data -> 'name', 'title_field', store.title_key(home), 'fields', (
    select coalesce(jsonb_agg(jsonb_strip_nulls(jsonb_build_object('key', field -> 'key', 'label', field -> 'label',
      'type', store.declared_type(field), 'required', field -> 'required', 'multi', field -> 'multi',
      'unit', field -> 'unit',
      'options', case field ->> 'type' when 'list' then (
        select jsonb_agg(data -> 'name' order by place) from store.records
        where table_id = store.choices_table_of(field) and deleted_at is null) end,
      'links_to', case store.declared_type(field)
        when 'entity_reference' then jsonb_build_object('entities', field -> 'config' -> 'allowed_types')
        when 'relation' then (
          select jsonb_build_object('alias', far -> 'alias') from jsonb_array_elements(p_applet.sources) far
          where far -> 'table_id' = field -> 'relation_target' limit 1) end)) order by n), '[]')
    from jsonb_array_elements(store.fields_of(home.id)) with ordinality fields (field, n)
    where not store.is_sensitive(field)))
  from store.records home
  where home.id::text = p_source ->> 'table_id' and home.organization_id = p_applet.organization_id));

create function store.leads_out(p_field jsonb) returns boolean language sql immutable
  return p_field -> 'type' is null or (p_field ->> 'type' = 'relation' and p_field -> 'links_to' -> 'alias' is null);

-- The links come last, when the tables that they lead to are there.
create function store.copy_applet_tables(p_applet app.definition, p_organization_id uuid) returns void
language plpgsql as $$
declare
  source jsonb;
  declared jsonb;
  copy_id uuid;
  made text[] := '{}';
begin
  for source in
    select one from jsonb_array_elements(p_applet.sources) one
    where one ?| '{new_table, table_id}' and not exists (
      select from store.applet_copies copy join store.records home on home.id = copy.table_id
      where applet_id = p_applet.id and alias = one ->> 'alias' and user_id = auth.uid() and home.deleted_at is null)
  loop
    declared := store.declared_table(p_applet, source);
    -- It names a table that is gone, or another organization's.
    continue when declared is null;
    -- The visitor's organization may have a table of that name, which is not this one.
    copy_id := custom.table_create(p_organization_id,
      jsonb_build_object('name', declared -> 'name', 'title_field', declared -> 'title_field',
        'slug', concat_ws('_', store.key_of(declared ->> 'name'), left(gen_random_uuid()::text, 8))),
      to_jsonb(array(select field || jsonb_build_object('allowed_types', field -> 'links_to' -> 'entities')
        from jsonb_array_elements(declared -> 'fields') with ordinality fields (field, n)
        where field ->> 'type' != 'relation' order by n))) ->> 'table_id';
    insert into store.applet_copies values (p_applet.id, source ->> 'alias', auth.uid(), copy_id)
    on conflict (applet_id, alias, user_id) do update set table_id = excluded.table_id;
    made := made || (source ->> 'alias');
  end loop;
  perform custom.field_declare(p_organization_id, own.table_id,
    field - 'links_to' || jsonb_build_object('relation_target', far.table_id, 'sort', 10 * n))
  from jsonb_array_elements(p_applet.sources) one
    join store.applet_copies own on own.applet_id = p_applet.id and own.alias = one ->> 'alias' and own.user_id = auth.uid(),
    jsonb_array_elements(store.declared_table(p_applet, one) -> 'fields') with ordinality fields (field, n),
    store.applet_copies far
  where own.alias = any (made) and field ->> 'type' = 'relation' and far.applet_id = p_applet.id
    and far.alias = field -> 'links_to' ->> 'alias' and far.user_id = auth.uid();
end $$;

-- Whether the caller uses tables of their own here, and which. It makes those that are missing only when it is told in
-- which organization.
create function app.applet_visitor_tables(p_applet_id uuid, p_organization_id uuid default null) returns jsonb
language plpgsql security definer as $$
declare
  applet app.definition := private.open_applet(p_applet_id);
begin
  if applet.id is null then
    perform private.refuse_missing_record(p_applet_id);
  elsif applet.organization_id in (select iam.my_orgs()) then
    return '{"visitor": false}';
  elsif p_organization_id is not null then
    perform custom.store_is_open(p_organization_id);
    perform store.copy_applet_tables(applet, p_organization_id);
  end if;
  return jsonb_build_object('visitor', true, 'sources', (
    select coalesce(jsonb_agg(jsonb_build_object('alias', one -> 'alias', 'name', declared -> 'name',
      'fields', jsonb_path_query_array(declared -> 'fields', '$[*] ? (exists(@.type))'),
      'dropped', array(select field ->> 'key' from jsonb_array_elements(declared -> 'fields') field
        where store.leads_out(field)),
      'mode', case when home.id is null then 'new' else 'own' end, 'table_id', home.id,
      'organization_id', home.organization_id) order by n), '[]')
    from jsonb_array_elements(applet.sources) with ordinality sources (one, n)
      cross join store.declared_table(applet, one) declared
      left join store.applet_copies copy on copy.applet_id = applet.id and copy.alias = one ->> 'alias'
        and copy.user_id = auth.uid()
      left join store.records home on home.id = copy.table_id and home.deleted_at is null
    where one ?| '{new_table, table_id}'));
end $$;

-- How many rows a guest has saved, and how many they may.
create function app.guest_save_status() returns jsonb language sql stable security definer
return (
  select jsonb_build_object('saved', count(*), 'ceiling', 50) from store.records
  where created_by = auth.uid() and not store.is_kernel(table_id) and deleted_at is null);

-- The table that holds the saved answers of the kind that a source names.
create function private.kind_table(p_applet_id uuid, p_alias text) returns jsonb language sql stable security definer
return (
  select jsonb_build_object('table_id', home.id, 'organization_id', home.organization_id)
  from private.open_applet(p_applet_id) applet, jsonb_array_elements(applet.sources) source, store.records home
  where source ->> 'alias' = p_alias and home.organization_id = applet.organization_id
    and home.organization_id in (select iam.my_orgs())
    and home.table_id = store.table_kernel_id() and home.deleted_at is null
    and coalesce(source ->> 'kind', source ->> 'entity')
      in (home.data ->> 'row_kind', home.data -> 'kind_binding' ->> 'kind')
  order by home.place limit 1);
