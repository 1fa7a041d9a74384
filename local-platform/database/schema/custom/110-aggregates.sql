create function store.measure_name(p_measure jsonb) returns text language sql immutable
return coalesce(p_measure ->> 'as',
  case p_measure ->> 'op' when 'count' then 'count' else (p_measure ->> 'op') || '_'
    || coalesce(p_measure ->> 'key', '') end);

create function store.measure_sql(p_fields jsonb, p_measure jsonb) returns text language plpgsql stable as $$
declare
  op text := p_measure ->> 'op';
  pattern text := '{
    "sum": "coalesce(sum(%2$s), 0)", "avg": "avg(%2$s)", "median": "percentile_cont(0.5) within group (order by %2$s)",
    "min": "(array_agg(%1$s order by %3$s))[1]", "max": "(array_agg(%1$s order by %3$s desc nulls last))[1]",
    "count_distinct": "count(distinct %1$s)"}'::jsonb ->> op;
  field jsonb;
  held text;
begin
  if op = 'count' then
    return 'count(*)';
  elsif pattern is null then
    raise 'This store cannot work out the measure "%".', op using errcode = '0A000';
  end if;
  field := store.known_field(p_fields, p_measure ->> 'key');
  held := store.value_sql(field);
  return format(pattern, held, format('case jsonb_typeof(%1$s) when ''number'' then %1$s::numeric end', held),
    store.comparable_sql(field, held));
end $$;

-- The first day of the period in which a date field's value falls. Weeks begin on Monday.
create function store.bucket_sql(p_field jsonb, p_period text, p_zone text) returns text language plpgsql stable as $$
begin
  if store.time_kind(p_field) is null or p_period not in ('day', 'week', 'month', 'quarter', 'year') then
    raise 'Records are grouped by the day, week, month, quarter or year of a date field.' using errcode = '22023';
  end if;
  return format('to_jsonb(date_trunc(%L, (%s #>> ''{}'')::timestamptz at time zone %L)::date)', p_period,
    store.value_sql(p_field),
    case store.time_kind(p_field) when 'datetime' then coalesce(p_zone, 'UTC') else 'UTC' end);
end $$;

-- Every group of the readable rows: in the order of time where one is by a period, else the largest first. `p_groups`
-- lists `{name, key, by}`, where `by` is a period. Without groups there is one row for all.
create function store.grouped(
  p_source store.source, p_groups jsonb, p_measures jsonb, p_filter jsonb,
  p_search text default null, p_zone text default null, p_split_multi boolean default false
) returns jsonb language plpgsql stable as $$
declare
  measures jsonb := coalesce(nullif(p_measures, '[]'), '[{"op": "count"}]');
  group_members text;
  group_joins text;
  answer jsonb;
begin
  select string_agg(format('%L, g%s.value', one ->> 'name', n), ', '),
    string_agg(format('left join jsonb_array_elements(%s(%s)) g%s (value) on true',
      case when p_split_multi then 'store.items' else 'jsonb_build_array' end,
      case when one ->> 'by' is null then store.value_sql(field)
        else store.bucket_sql(field, one ->> 'by', p_zone) end, n), ' ')
  into group_members, group_joins
  from jsonb_array_elements(p_groups) with ordinality groups (one, n),
    store.known_field(p_source.fields, one ->> 'key') field;

  execute format($query$
    select coalesce(jsonb_agg(to_jsonb(totals)
      order by groups -> $1, nullif(measures -> $2, 'null') desc nulls last, groups), '[]') from (
      select jsonb_build_object(%s) as groups, jsonb_build_object(%s) as measures, count(*) as row_count
      from %s seen %s where not locked and %s %s) totals $query$,
    group_members,
    (select string_agg(format('%L, %s', store.measure_name(measure), store.measure_sql(p_source.fields, measure)), ', ')
      from jsonb_array_elements(measures) measure),
    p_source.rows_sql, group_joins, store.condition_sql(p_source.fields, p_filter, p_search),
    case when group_members is not null then 'group by 1' end)
  into answer
  using (select min(one ->> 'name') from jsonb_array_elements(p_groups) one where one ->> 'by' is not null),
    store.measure_name(measures -> 0);
  return answer;
end $$;

create function store.groups_by_keys(p_keys text[]) returns jsonb language sql stable
return (
  select coalesce(jsonb_agg(jsonb_build_object('name', name, 'key', split_part(name, ':', 1),
    'by', nullif(split_part(name, ':', 2), ''))), '[]')
  from unnest(p_keys) name where name is not null);

create function store.require_no_comparison(p_compare jsonb) returns void language plpgsql stable as $$
begin
  if p_compare <> 'null' then
    raise 'This store cannot compare two periods.' using errcode = '0A000';
  end if;
end $$;

create function custom.record_aggregate(
  p_organization_id uuid, p_table_id uuid, p_group_by text[], p_measures jsonb, p_bucket jsonb, p_filter jsonb,
  p_limit integer,
  p_compare jsonb default null, p_search text default null, p_time_zone text default null,
  p_split_multi boolean default false
) returns jsonb language plpgsql stable as $$
declare
  source store.source := store.table_source(p_organization_id, p_table_id);
  hidden jsonb := store.withheld_fields(p_organization_id, p_table_id);
  groups jsonb := store.groups_by_keys(p_group_by)
    || store.items(p_bucket || jsonb_build_object('name', (p_bucket ->> 'key') || '_' || (p_bucket ->> 'by')));
  withheld jsonb;
begin
  perform store.require_no_comparison(p_compare);
  -- A measure of a withheld field has no value, and a note that says why.
  select jsonb_object_agg(store.measure_name(measure), 'null'::jsonb)
    || jsonb_build_object('_withheld', jsonb_object_agg(
    store.measure_name(measure), jsonb_build_object('withheld', hidden -> (field ->> 'key'), 'label', field -> 'label',
      'field_key', field -> 'key')))
  into withheld
  from jsonb_array_elements(p_measures) measure, store.find_field(source.fields, measure ->> 'key') field
  where hidden ? (field ->> 'key');
  return (
    select coalesce(jsonb_agg(jsonb_set(one, '{measures}', one -> 'measures' || coalesce(withheld, '{}')) order by n),
      '[]')
    from jsonb_array_elements(store.grouped(source, groups, p_measures, p_filter, p_search,
      coalesce(p_time_zone, custom.agg_calendar(p_organization_id) ->> 'time_zone'),
        p_split_multi)) with ordinality all_groups (one, n)
    where n <= p_limit);
end $$;

create function custom.record_aggregate_as_of(
  p_organization_id uuid, p_table_id uuid, p_recorded_at timestamptz, p_measure text, p_field_key text, p_group_by text,
  p_match jsonb
) returns jsonb language sql stable
return (
  select coalesce(jsonb_agg(jsonb_build_object('bucket', one -> 'groups' -> p_group_by, 'row_count', one -> 'row_count',
    'result', case when (store.withheld_fields(p_organization_id, p_table_id) ? p_field_key) is not true
      then one -> 'measures' -> 'result' end)), '[]')
  from jsonb_array_elements(store.grouped(store.table_source(p_organization_id, p_table_id, null, p_recorded_at),
    store.groups_by_keys(array[p_group_by]),
      jsonb_build_array(jsonb_build_object('op', p_measure, 'key', p_field_key, 'as', 'result')), p_match)) one);
