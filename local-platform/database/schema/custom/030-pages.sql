-- Rows to page through or to total: the call that gives them as `store.seen`, and their fields.
create type store.source as (rows_sql text, fields jsonb);

-- The rows of a client, in one of their portals or in all.
create function store.client_source(p_organization_id uuid, p_table_id uuid, p_portal_id uuid default null)
returns store.source language sql stable
begin atomic
  select store.require_client_table(p_table_id);
  select format('store.client_rows(%L, %L, null, %L)', p_organization_id, p_table_id, p_portal_id),
    store.client_fields(p_table_id);
end;

create function store.table_source(
  p_organization_id uuid, p_table_id uuid, p_ids uuid[] default null, p_at timestamptz default null
)
returns store.source language plpgsql stable as $$
begin
  if p_ids is null and p_at is null and store.is_only_client(p_organization_id) then
    return store.client_source(p_organization_id, p_table_id);
  end if;
  perform store.table_in(p_organization_id, p_table_id) where not store.is_kernel(p_table_id);
  return row(format('store.rows_of(%L, %L, %L, false, %L)', p_organization_id, p_table_id, p_ids, p_at),
    store.fields_of(p_table_id))::store.source;
end $$;

-- One page with the total of all. Empty values sort last, ties in the order of writing. The cursor holds the last
-- row's sort keys as a text, since a JSON reader would round their numbers.
create function store.page(
  p_source store.source, p_filter jsonb, p_limit integer, p_offset integer default 0,
  p_search text default null, p_sort jsonb default '[]', p_after jsonb default null
) returns jsonb language plpgsql stable as $$
declare
  last_keys jsonb := (p_after ->> 'keys')::jsonb;
  keys text[] := array['to_jsonb(place)'];
  ordering text[] := array['place'];
  beyond text := format('place > %L', last_keys ->> -1);
  sorted record;
  key text;
  last_key jsonb;
  page jsonb;
begin
  if (p_limit >= 1 and p_offset >= 0) is not true then
    raise 'A page needs a limit of 1 or more and an offset of 0 or more.' using errcode = '22023';
  end if;
  -- From the least key to the foremost, each going in front of those so far.
  for sorted in
    select field, spec ->> 'direction' is not distinct from 'desc' as descending,
      row_number() over (order by n) - 1 as index
    from jsonb_array_elements(p_sort) with ordinality specs (spec, n),
      store.find_field(p_source.fields, spec ->> 'field') field
    where field is not null order by n desc
  loop
    keys := store.order_sql(sorted.field) || keys;
    key := format('nullif(keys -> %s, ''null'')', sorted.index);
    ordering := format('%s %s nulls last', key, case when sorted.descending then 'desc' end) || ordering;
    last_key := nullif(last_keys -> sorted.index::integer, 'null');
    beyond := case when last_key is null then format('(%s is null and %s)', key, beyond)
      else format('(%1$s %2$s %3$L or %1$s is null or (%1$s = %3$L and %4$s))',
        key, case when sorted.descending then '<' else '>' end, last_key, beyond) end;
  end loop;
  if jsonb_array_length(last_keys) <> cardinality(keys) then
    raise 'This cursor belongs to another order of the rows.' using errcode = '22023';
  end if;

  execute format($query$
    with matching as materialized (select seen, place, locked, jsonb_build_array(%1$s) as keys from %2$s seen
      where %3$s),
      asked as (select * from matching where %4$s order by %5$s offset $2 limit $1::bigint + 1),
      numbered as (select *, row_number() over (order by %5$s) as n from asked)
    select jsonb_build_object(
      'rows', coalesce(jsonb_agg(store.row_json(seen) order by n) filter (where n <= $1), '[]'),
      'cursor', case when count(*) > $1 then jsonb_build_object('keys', min(keys::text) filter (where n = $1)) end,
      'total', (select count(*) from matching), 'locked', (select count(*) from matching where locked))
    from numbered $query$,
    array_to_string(keys, ', '), p_source.rows_sql, store.condition_sql(p_source.fields, p_filter, p_search),
    case when last_keys is null then 'true' else beyond end, array_to_string(ordering, ', '))
  into page using p_limit, p_offset;
  return page || jsonb_build_object('limit', p_limit, 'offset', p_offset, 'sort_ignored', (
    select coalesce(jsonb_agg(spec -> 'field'), '[]') from jsonb_array_elements(p_sort) spec
    where store.find_field(p_source.fields, spec ->> 'field') is null));
end $$;

-- The keys of a where clause that name no field. A screen's page goes on without them, and says so.
create function store.ignored_keys(p_fields jsonb, p_filter jsonb) returns text[] language sql stable
return array(
  select key from jsonb_object_keys(p_filter) key
  where not store.is_filter_tree(p_filter) and store.find_field(p_fields, key) is null);

create function store.view_in(p_organization_id uuid, p_id uuid, p_kind text)
returns store.views language plpgsql stable as $$
declare
  saved store.views;
begin
  perform private.require_member(p_organization_id);
  select * into saved from store.views where id = p_id and organization_id = p_organization_id and kind = p_kind;
  if not found then
    raise 'This % is gone.', p_kind using errcode = '02000', detail = jsonb_build_object(p_kind || '_gone', true);
  end if;
  return saved;
end $$;

create function custom.read_records_matching(
  p_organization_id uuid, p_table_id uuid, p_filter jsonb, p_limit integer, p_offset integer
)
returns jsonb language sql stable
  return store.page(store.table_source(p_organization_id, p_table_id), p_filter, p_limit, p_offset) -> 'rows';

-- Counting is cheap here, so an estimate (`p_count`) is the count of the readable rows.
create function custom.read_records_page(
  p_organization_id uuid, p_table_id uuid, p_filter jsonb, p_search text, p_sort jsonb, p_view_id uuid,
  p_limit integer, p_offset integer, p_count text default null
) returns jsonb language plpgsql stable as $$
declare
  source store.source := store.table_source(p_organization_id, p_table_id);
  ignored text[] := store.ignored_keys(source.fields, p_filter);
  saved store.views;
  page jsonb;
begin
  if p_view_id is not null then
    saved := store.view_in(p_organization_id, p_view_id, 'view');
  end if;
  page := store.page(source, store.both_filters(p_filter - ignored, saved.filters), p_limit, p_offset, p_search,
    coalesce(nullif(p_sort, '[]'), saved.sort)) - 'cursor' || jsonb_build_object('filter_ignored', ignored);
  return page || case when p_count = 'estimated' then
    jsonb_build_object('total', (page ->> 'total')::bigint - (page ->> 'locked')::bigint, 'total_estimated', true)
      else '{}' end;
end $$;

create function custom.read_records_keyset(
  p_organization_id uuid, p_table_id uuid, p_filter jsonb, p_search text, p_sort jsonb, p_after jsonb, p_limit integer,
  p_ids uuid[]
) returns jsonb language sql stable
return (
  select store.page(source, p_filter - ignored, p_limit, 0, p_search, p_sort, p_after)
    || jsonb_build_object('filter_ignored', ignored)
  from store.table_source(p_organization_id, p_table_id, p_ids) source,
    store.ignored_keys(source.fields, p_filter) ignored);

-- Documents here are always keyed by field key, which is what `p_by_id` false asks for.
create function store.require_by_key(p_by_id boolean) returns void language plpgsql stable as $$
begin
  if p_by_id then
    raise 'This store keys documents by field key only.' using errcode = '0A000';
  end if;
end $$;

create function custom.read_records(
  p_organization_id uuid, p_table_id uuid, p_limit integer, p_offset integer, p_by_id boolean default false
)
returns jsonb language sql stable
begin atomic
  select store.require_by_key(p_by_id);
  select custom.read_records_matching(p_organization_id, p_table_id, '{}', p_limit, p_offset);
end;

create function custom.read_records_in_view_order(
  p_organization_id uuid, p_view_id uuid, p_by_id boolean, p_limit integer, p_offset integer,
  p_filter jsonb default '{}'
) returns jsonb language sql stable
begin atomic
  select store.require_by_key(p_by_id);
  select coalesce(jsonb_agg(listed.value || jsonb_build_object('position', p_offset + n) order by n), '[]')
  from store.view_in(p_organization_id, p_view_id, 'view') saved,
    jsonb_array_elements(store.page(store.table_source(p_organization_id, saved.table_id),
      store.both_filters(p_filter, saved.filters), p_limit, p_offset, null,
        saved.sort) -> 'rows') with ordinality listed (value, n);
end;

create function custom.rule_members_visible(p_organization_id uuid, p_rule_id uuid, p_limit integer, p_offset integer)
returns jsonb language sql stable
return (
  select store.page(store.table_source(p_organization_id, saved.table_id,
    array(select id from store.rows_of(p_organization_id, saved.table_id) where not locked)), saved.filters, p_limit,
      p_offset) -> 'rows'
  from store.view_in(p_organization_id, p_rule_id, 'rule') saved);

create function custom.read_records_by_ids(
  p_organization_id uuid, p_table_id uuid, p_record_ids uuid[], p_by_id boolean default false
)
returns jsonb language sql stable
begin atomic
  select store.require_by_key(p_by_id);
  select coalesce(jsonb_agg(store.row_json(seen)), '[]')
  from store.rows_of(p_organization_id, p_table_id, coalesce(p_record_ids, '{}')) seen where not seen.locked;
end;

-- People's names lie in a table that members cannot read. This tells only those of their fellow members.
create function store.member_name(p_user_id uuid) returns text language sql stable security definer
return (
  select name from auth.users where id = p_user_id
    and id in (select user_id from iam.memberships where organization_id in (select iam.my_orgs())));

-- The most recently archived first.
create function custom.read_records_archived(
  p_organization_id uuid, p_table_id uuid, p_lane text, p_limit integer, p_offset integer, p_by_id boolean default false
) returns jsonb language sql stable
begin atomic
  select store.require_by_key(p_by_id);
  select coalesce(jsonb_agg(archived), '[]') from (
    select store.row_json(seen) || jsonb_build_object('archived_at', seen.deleted_at, 'archived_by', seen.deleted_by,
      'archived_by_name', store.member_name(seen.deleted_by)) as archived
    from store.rows_of(p_organization_id, p_table_id, null, true) seen
    where not seen.locked and (p_lane = 'org' or seen.deleted_by = auth.uid())
    order by seen.deleted_at desc, seen.place limit p_limit offset p_offset) page;
end;

create function custom.promoted_read(p_organization_id uuid, p_table_id uuid, p_field_key text, p_value jsonb)
returns jsonb language sql stable
return jsonb_path_query_array(
  custom.read_records_matching(p_organization_id, p_table_id, jsonb_build_object(p_field_key, p_value), 2147483647, 0),
  '$[*] ? (exists(@.document)).id');

-- This store has one clock: a calendar day means what was recorded by its end.
create function store.moment(p_recorded_at timestamptz, p_world_on date) returns timestamptz language sql stable
  return coalesce(p_recorded_at, (p_world_on + 1)::timestamptz - interval '1 microsecond', now());

create function custom.query_record_as_of(
  p_organization_id uuid, p_record_id uuid, p_recorded_at timestamptz default null, p_world_on date default null
) returns jsonb language sql stable
return (
  select store.document_json(seen)
  from store.record_in(p_organization_id, p_record_id, null, true) stored,
    store.rows_of(p_organization_id, stored.table_id, array[p_record_id], false,
      store.moment(p_recorded_at, p_world_on)) seen
  where not seen.locked);

create function custom.query_table_as_of(
  p_organization_id uuid, p_table_id uuid, p_limit integer, p_offset integer,
  p_recorded_at timestamptz default null, p_world_on date default null
) returns jsonb language sql stable
return (
  select coalesce(jsonb_agg(jsonb_build_object('record_id', listed -> 'id', 'state', listed -> 'document')), '[]')
  from jsonb_array_elements(store.page(
    store.table_source(p_organization_id, p_table_id, null, store.moment(p_recorded_at, p_world_on)), '{}', p_limit,
      p_offset) -> 'rows') listed);
