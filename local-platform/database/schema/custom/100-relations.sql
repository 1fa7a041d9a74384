-- The readable ones of these records, with the words that name them.
create function store.named_records(p_organization_id uuid, p_ids uuid[])
returns table (id uuid, words text, archived boolean, icon jsonb, table_icon jsonb) language sql stable
begin atomic
  select seen.id, seen.document ->> store.title_key(home), seen.deleted_at is not null, seen.document -> 'icon',
    home.data -> 'icon'
  from store.rows_by_ids(p_organization_id, p_ids) seen
    join store.records stored on stored.id = seen.id left join store.records home on home.id = stored.table_id;
end;

-- To a client the words of those records alone that a shown field of their own rows points at.
create function store.client_words(p_organization_id uuid, p_field_id uuid, p_record_ids uuid[])
returns jsonb language sql stable security definer
return (
  select coalesce(jsonb_agg(jsonb_build_object('record_id', far.id, 'words', far.data ->> store.title_key(home),
    'archived', far.deleted_at is not null)), '[]')
  from store.records field, store.records far join store.records home on home.id = far.table_id
  where field.id = p_field_id and far.id = any (p_record_ids) and far.organization_id = p_organization_id
    and exists (
      select from store.client_rows(p_organization_id, (field.data ->> 'entity_definition_id')::uuid) near
      where store.names_record(near.document -> (field.data ->> 'key'), far.id)));

create function custom.relation_words_with_icons_many(p_organization_id uuid, p_field_id uuid, p_record_ids uuid[])
returns jsonb language plpgsql stable as $$
declare
  target uuid;
begin
  if store.is_only_client(p_organization_id) then
    return store.client_words(p_organization_id, p_field_id, p_record_ids);
  end if;
  -- Whoever picks a record for a text has no field.
  if p_field_id <> '00000000-0000-0000-0000-000000000000' then
    target := store.field_in(p_organization_id, p_field_id) ->> 'relation_target';
  end if;
  -- Values may be older than the field's target, and then lead elsewhere. Whoever trusts the field for its target, as the
  -- application does before it hands names to a colleague's page, would give those away too.
  return (
    select coalesce(jsonb_agg(jsonb_build_object(
      'record_id', id, 'words', words, 'archived', archived, 'icon', icon, 'table_icon', table_icon)), '[]')
    from store.named_records(p_organization_id, array(
      select id from store.records where id = any (p_record_ids) and table_id = coalesce(target, table_id))));
end $$;

create function custom.relation_words_many(p_organization_id uuid, p_field_id uuid, p_record_ids uuid[])
returns jsonb language sql stable
return (
  select coalesce(jsonb_agg(item - '{icon, table_icon}'::text[]), '[]')
  from jsonb_array_elements(custom.relation_words_with_icons_many(p_organization_id, p_field_id, p_record_ids)) item);

-- Links are `{token, id}`: to a record of the store, or to a row of a built-in table. Whoever has written them need not see
-- what they lead to, so one that leads out of the organization has no label there.
create function custom.link_labels(p_organization_id uuid, p_links jsonb) returns jsonb language sql stable
return (
  select coalesce(jsonb_agg(link || jsonb_build_object('label', case when entity.token is not null
    then (
      select seen ->> entity.title_column from jsonb_array_elements(
        platform.entity_get(entity.token, store.ids_in(link)) -> 'rows') seen
      where seen ->> 'organization_id' = coalesce(p_organization_id::text, seen ->> 'organization_id'))
    else (
      select named.words from store.records stored, store.named_records(stored.organization_id, array[stored.id]) named
      where stored.id = (link ->> 'id')::uuid
        and stored.organization_id = coalesce(p_organization_id, stored.organization_id)) end)), '[]')
  from jsonb_array_elements(p_links) link left join platform.entity_types entity on entity.token = link ->> 'token');

create function custom.reverse_columns(p_organization_id uuid, p_table_id uuid) returns jsonb language sql stable
begin atomic
  select store.table_in(p_organization_id, p_table_id);
  select coalesce(jsonb_agg(jsonb_build_object('key', concat_ws('_', home.data ->> 'slug', field.data ->> 'key'),
    'label', home.data -> 'name', 'source_table_id', home.id, 'source_field_id', field.id)), '[]')
  from store.fields_pointing_at(p_table_id) field join store.records home
    on home.id::text = field.data ->> 'entity_definition_id'
  where field.organization_id = p_organization_id;
end;

-- Each readable record that points at one of the targets through this field.
create function store.links_through(p_organization_id uuid, p_field jsonb, p_target_ids uuid[])
returns table (target_id uuid, id uuid, words text, place bigint) language sql stable
begin atomic
  select target, seen.id, seen.document ->> store.title_key(home), seen.place
  from store.table_in(p_organization_id, (p_field ->> 'entity_definition_id')::uuid) home,
    store.rows_of(p_organization_id, home.id) seen, unnest(p_target_ids) target
  where seen.document -> (p_field ->> 'key') @> to_jsonb(target);
end;

create function custom.reverse_links_many_fields(
  p_organization_id uuid, p_table_id uuid, p_field_ids uuid[], p_record_ids uuid[], p_limit integer, p_offset integer
) returns jsonb language sql stable
begin atomic
  select store.table_in(p_organization_id, p_table_id);
  select coalesce(jsonb_agg(to_jsonb(linked)), '[]') from (
    select field_id, target_id as record_id, count(*) as total,
      to_jsonb((array_agg(jsonb_build_object('id', id, 'words', words)
        order by place))[p_offset + 1 : p_offset + p_limit]) as links
    from unnest(p_field_ids) field_id,
      store.links_through(p_organization_id, store.field_in(p_organization_id, field_id), p_record_ids)
    group by 1, 2) linked;
end;

create function custom.reverse_links_many(
  p_organization_id uuid, p_table_id uuid, p_field_id uuid, p_record_ids uuid[], p_limit integer, p_offset integer
) returns jsonb language sql stable
  return custom.reverse_links_many_fields(p_organization_id, p_table_id, array[p_field_id], p_record_ids, p_limit,
    p_offset);

-- The ids of the records linked to this one, in either direction: through relations of that key, or through any.
create function custom.relation_targets(p_organization_id uuid, p_record_id uuid, p_via_key text)
returns jsonb language sql stable
return (
  select coalesce(jsonb_agg(linked.id order by linked.place), '[]')
  from store.seen_record(p_organization_id, p_record_id) seen,
    custom.record_table(p_organization_id, p_record_id) home_id, lateral (
    select far.id, far.place
    from jsonb_array_elements(store.fields_of(home_id)) field,
      store.rows_by_ids(p_organization_id,
        case when field ->> 'type' = 'relation' then store.ids_in(seen.document -> (field ->> 'key')) end) far
    where field ->> 'key' = coalesce(p_via_key, field ->> 'key') and far.deleted_at is null
    union
    select near.id, near.place
    from store.fields_pointing_at(home_id) field,
      store.links_through(p_organization_id, field.data, array[p_record_id]) near
    where field.organization_id = p_organization_id
      and field.data ->> 'key' = coalesce(p_via_key, field.data ->> 'key')) linked);

create function custom.relation_names_match(p_organization_id uuid, p_table_id uuid, p_names text[])
returns jsonb language sql stable
return (
  select jsonb_build_object('table_name', home.data -> 'name', 'title_field', store.title_key(home), 'names', (
    select coalesce(jsonb_agg(jsonb_build_object('name', name, 'matches', coalesce(titled.matches, '[]')) order by n),
      '[]')
    from unnest(p_names) with ordinality names (name, n) left join (
      select store.plain_words(document ->> store.title_key(home)) as plain,
        jsonb_agg(jsonb_build_object('id', id, 'words', document -> store.title_key(home))) as matches
      from store.rows_of(p_organization_id, p_table_id) group by 1) titled on titled.plain = store.plain_words(name)))
  from store.table_in(p_organization_id, p_table_id) home);
