-- Drills ask the same questions of the platform's built-in tables, whose rows are handed to the store's filters as
-- documents.

create function store.entity_rows(p_organization_id uuid, p_token text)
returns setof store.seen language plpgsql stable as $$
begin
  return query execute format($query$
    select id, organization_id, to_jsonb(entity), '{}'::jsonb, false, $2, version,
      row_number() over (order by created_at, id),
      created_by, created_at, updated_at, deleted_at, null::uuid
    from %s entity where organization_id = $1 and deleted_at is null $query$, private.entity_table(p_token))
  using p_organization_id, store.level_in(p_organization_id);
end $$;

create function store.entity_source(p_organization_id uuid, p_source jsonb) returns store.source language sql stable
begin atomic
  select private.require_member(p_organization_id);
  select format('store.entity_rows(%L, %L)', p_organization_id, p_source ->> 'token'),
    jsonb_agg(jsonb_build_object('key', key) || store.stored_field(jsonb_build_object('type', case
      when type in ('integer', 'bigint', 'numeric') then 'number' when type = 'date' then 'date'
      when type like 'timestamp%' then 'datetime' when type = 'text' then 'text' else 'relation' end))
        || jsonb_build_object('writable', writable))
  from private.entity_columns(p_source ->> 'token');
end;

create function platform.drill_describe(p_organization_id uuid, p_source jsonb) returns jsonb language sql stable
return (
  select jsonb_build_object('measures', '[{"key": "count", "op": "count"}]'
    || coalesce(jsonb_agg(jsonb_build_object('key', 'sum_' || (field ->> 'key'), 'op', 'sum', 'of', field -> 'key')),
      '[]'))
  from jsonb_array_elements((store.entity_source(p_organization_id, p_source)).fields) field
  where field @> '{"config": {"kind": "number"}, "writable": true}');

-- The groups up to the limit, one row that counts the other groups' rows, and the total.
create function platform.drill_ask(p_organization_id uuid, p_source jsonb, p_question jsonb)
returns jsonb language plpgsql stable as $$
declare
  source store.source := store.entity_source(coalesce((p_question ->> 'organization')::uuid, p_organization_id),
    p_source);
  groups jsonb := store.groups_by_keys(array(select jsonb_array_elements_text(p_question -> 'by')));
  measures jsonb := (
    select jsonb_agg(jsonb_build_object('op', coalesce(shown ->> 'op', shown #>> '{}'), 'key', shown -> 'of'))
    from jsonb_array_elements(p_question -> 'show') shown);
  most integer := coalesce((p_question ->> 'limit')::integer, 200);
  listed jsonb;
  others bigint;
begin
  perform store.require_no_comparison(p_question -> 'compare');
  select coalesce(jsonb_agg(one || '{"kind": "group"}' order by n) filter (where n <= most), '[]'),
    sum((one ->> 'row_count')::bigint) filter (where n > most)
  into listed, others
  from jsonb_array_elements(store.grouped(source, groups, measures, p_question -> 'where', null,
    p_question ->> 'time_zone'))
    with ordinality all_groups (one, n)
  where groups <> '[]';
  if others is not null then
    listed := listed || jsonb_build_object('kind', 'other', 'row_count', others,
      'measures', jsonb_build_object('count', others),
      'groups', (select jsonb_object_agg(one ->> 'name', null::text) from jsonb_array_elements(groups) one));
  end if;
  return jsonb_build_object('rows', listed
    || (store.grouped(source, '[]', measures, p_question -> 'where') -> 0 || '{"kind": "total"}'));
end $$;

-- `window` is `{key, from, to}`. The lane "mine" leaves out what others made.
create function platform.drill_rows(p_organization_id uuid, p_source jsonb, p_question jsonb)
returns jsonb language sql stable
return (
  select jsonb_build_object('total', page -> 'total', 'rows', (
    select coalesce(jsonb_agg((
      select jsonb_object_agg(key, value) from jsonb_each(listed -> 'document')
      where key = 'id' or coalesce(p_question -> 'columns' ? key, true))), '[]')
    from jsonb_array_elements(page -> 'rows') listed))
  from store.page(store.entity_source(p_organization_id, p_source),
    store.both_filters(p_question -> 'where', jsonb_strip_nulls(jsonb_build_object(
      coalesce(p_question -> 'window' ->> 'key', 'created_at'), (p_question -> 'window') - 'key',
      'created_by', case when p_question ->> 'lane' = 'mine' then auth.uid() end))),
    coalesce((p_question ->> 'limit')::integer, 50), coalesce((p_question ->> 'offset')::integer, 0),
    p_question ->> 'search', p_question -> 'sort') page);
