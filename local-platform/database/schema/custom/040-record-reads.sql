-- Any of these records that the caller may read, as a member or as a client.
create function store.open_by_ids(p_organization_id uuid, p_ids uuid[])
returns setof store.seen language plpgsql stable as $$
begin
  if store.is_only_client(p_organization_id) then
    return query select * from store.client_rows_by_ids(p_organization_id, p_ids);
  else
    return query select * from store.rows_by_ids(p_organization_id, p_ids);
  end if;
end $$;

create function custom.read_record(p_organization_id uuid, p_record_id uuid, p_by_id boolean default false)
returns jsonb language plpgsql stable as $$
declare
  seen store.seen;
begin
  perform store.require_by_key(p_by_id);
  if store.is_only_client(p_organization_id) then
    select * into seen from store.client_rows_by_ids(p_organization_id, array[p_record_id]);
    if not found then
      perform private.refuse_missing_record(p_record_id);
    end if;
  else
    seen := store.seen_record(p_organization_id, p_record_id);
  end if;
  return store.document_json(seen);
end $$;

create function custom.record_table(p_organization_id uuid, p_record_id uuid) returns uuid language sql stable
  return (store.record_in(p_organization_id, p_record_id, null, true)).table_id;

create function custom.record_headers(p_organization_id uuid, p_ids uuid[]) returns jsonb language sql stable
return (
  select coalesce(jsonb_agg(jsonb_build_object('id', id, 'version', version, 'created_at', created_at,
    'mine', created_by is not distinct from auth.uid(), 'deleted_at', deleted_at)
    order by array_position(p_ids, id)), '[]')
  from store.open_by_ids(p_organization_id, p_ids));

-- Tables are records too, so "record" is the only type that has levels here.
create function custom.my_levels(p_organization_id uuid, p_type text, p_ids uuid[]) returns jsonb language sql stable
return (
  select coalesce(jsonb_agg(jsonb_build_object('id', asked.id, 'level', seen.level) order by asked.n), '[]')
  from unnest(p_ids) with ordinality asked (id, n)
    left join store.rows_by_ids(p_organization_id, p_ids) seen on seen.id = asked.id and p_type = 'record');

create function custom.record_history(p_organization_id uuid, p_record_id uuid) returns jsonb language sql stable
return (
  select jsonb_agg(jsonb_build_object('version', state.version, 'written_by', state.written_by,
    'written_at', state.written_at,
    'document', store.without_keys(state.data, seen.hidden)) order by state.version desc)
  from store.seen_record(p_organization_id, p_record_id, true) seen, lateral (
    select version, data, written_by, written_at from store.revisions where record_id = seen.id
    union all select version, data, coalesce(updated_by, created_by), updated_at from store.records
      where id = seen.id) state);

create function custom.record_values_versioned(p_organization_id uuid, p_record_id uuid)
returns jsonb language sql stable
return (
  select coalesce(jsonb_object_agg(held.key, jsonb_build_object('value', held.value, 'version', 1 + coalesce((
    select max(version) from store.revisions
    where record_id = seen.id and data -> held.key is distinct from held.value), 0))), '{}')
  from store.seen_record(p_organization_id, p_record_id) seen, jsonb_each(seen.document) held);

-- The ids in a relation's value, whether it holds ids or links.
create function store.ids_in(p_value jsonb) returns uuid[] language sql immutable
  return array(select coalesce(item ->> 'id', item #>> '{}')::uuid
    from jsonb_array_elements(store.items(p_value)) item);

-- Lookups and roll-ups, worked out now from the linked records that the caller may read.
create function custom.computed_provenance(p_organization_id uuid, p_record_id uuid) returns jsonb language sql stable
return (
  select coalesce(jsonb_agg(jsonb_build_object('field_id', field -> 'id', 'field_key', field -> 'key',
    'via', field -> 'config' -> 'via', 'from_records', far.ids, 'value', far.value)), '[]')
  from store.seen_record(p_organization_id, p_record_id) seen,
    jsonb_array_elements(store.fields_of(custom.record_table(p_organization_id, p_record_id))) field,
    lateral (
      select coalesce(jsonb_agg(linked.id), '[]') as ids, case field -> 'config' ->> 'agg'
        when 'count' then to_jsonb(count(*)) when 'sum' then to_jsonb(sum(amount)) when 'avg' then to_jsonb(avg(amount))
        when 'min' then to_jsonb(min(amount)) when 'max' then to_jsonb(max(amount))
        else case count(*) when 1 then jsonb_agg(picked) -> 0 else jsonb_agg(picked) end end as value
      from store.rows_by_ids(p_organization_id, store.ids_in(seen.document -> (field -> 'config' ->> 'via'))) linked,
        lateral (select linked.document -> coalesce(field -> 'config' ->> 'pick',
          field -> 'config' ->> 'of') as picked) picks,
        lateral (select case jsonb_typeof(picked) when 'number' then picked::numeric end as amount) amounts
      where linked.deleted_at is null) far
  where field ->> 'type' = 'formula' and field -> 'config' ? 'via' and not seen.hidden ? (field ->> 'key'));

create function store.readable_count(p_organization_id uuid, p_table_id uuid) returns bigint language sql stable
  return (select count(*) from store.rows_of(p_organization_id, p_table_id) where not locked);

-- Where an id lives, in any of the caller's organizations. Null for one that is not theirs to know of.
create function custom.record_place(p_id uuid) returns jsonb language sql stable
return (
  select jsonb_strip_nulls(jsonb_build_object('organization_id', stored.organization_id, 'kind', kind,
    'path', '/data/' || case kind when 'table' then stored.id::text
      when 'record' then stored.table_id || '/' || stored.id end,
    'live', stored.deleted_at is null, 'resolved_id', stored.data -> '_merged_into' -> 'id',
    'rows_visible', case when kind = 'table' and stored.deleted_at is null
      then store.readable_count(stored.organization_id, stored.id) end))
  from store.records stored, lateral (select case stored.table_id
    when store.table_kernel_id() then 'table' when store.field_kernel_id() then 'field' else 'record' end as kind) kinds
  where stored.id = p_id and exists (select from store.rows_by_ids(stored.organization_id, array[p_id])));
