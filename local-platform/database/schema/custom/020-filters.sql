-- Filters become SQL conditions over rows of the type `store.seen`. Whatever a caller sent goes into them through
-- `%L` alone; operators come from the lists here.

-- A field of the list by its id or key, or one of the two times that every record has. Null for any other name.
create function store.find_field(p_fields jsonb, p_name text) returns jsonb language sql immutable
return coalesce(
  (select field from jsonb_array_elements(p_fields) field where p_name in (field ->> 'id', field ->> 'key') limit 1),
  case when p_name in ('created_at', 'updated_at') then
    jsonb_build_object('key', p_name, 'stamp', true, 'config', '{"kind": "datetime"}'::jsonb) end);

create function store.known_field(p_fields jsonb, p_name text) returns jsonb language plpgsql stable as $$
declare
  field jsonb := store.find_field(p_fields, p_name);
begin
  if field is null then
    raise 'This table has no field "%".', p_name
      using errcode = '22023', detail = jsonb_build_object('unknown_field', p_name);
  end if;
  return field;
end $$;

create function store.time_kind(p_field jsonb) returns text language sql immutable
  return (select kind from (select coalesce(p_field -> 'config' ->> 'kind', p_field ->> 'format') as kind) given
    where kind in ('date', 'datetime'));

create function store.value_sql(p_field jsonb) returns text language sql stable
return case when p_field -> 'stamp' = 'true' then format('to_jsonb(%I)', p_field ->> 'key')
  else format('nullif(document -> %L, ''null'')', p_field ->> 'key') end;

-- JSON compares numbers as numbers and texts by the collation. Times, which may be written in any zone, become numbers.
create function store.comparable_sql(p_field jsonb, p_value_sql text) returns text language sql stable
return case when store.time_kind(p_field) is null then p_value_sql
  else format('to_jsonb(extract(epoch from (%s #>> ''{}'')::timestamptz))', p_value_sql) end;

create function store.comparison_sql(p_field jsonb, p_op text, p_value jsonb) returns text language plpgsql stable as $$
declare
  operator text := '{"lt": "<", "lte": "<=", "to": "<", "gt": ">", "gte": ">=", "from": ">="}'::jsonb ->> p_op;
  choice uuid := store.choice_of(store.choices_table_of(p_field), p_value #>> '{}');
  held text := store.comparable_sql(p_field, store.value_sql(p_field));
  given text := store.comparable_sql(p_field, format('%L::jsonb', coalesce(to_jsonb(choice), p_value)));
begin
  if p_op = 'eq' then
    -- Containment is equality for one value, and "is among them" for a field of several.
    return case when coalesce(p_value, 'null') = 'null' then held || ' is null'
      else format('%s @> %s', held, given) end;
  elsif operator is null then
    raise 'There is no filter operator "%".', p_op using errcode = '22023';
  end if;
  return format('jsonb_typeof(%1$s) = jsonb_typeof(%3$s) and %1$s %2$s %3$s', held, operator, given);
end $$;

-- The bounds of a window such as "this_month" or "last_7_days", as dates or as the instants at which those begin.
create function store.window_bounds(p_window jsonb, p_as_instants boolean) returns jsonb language plpgsql stable as $$
declare
  zone text := coalesce(p_window ->> 'tz', 'UTC');
  today timestamp := date_trunc('day', now() at time zone zone);
  name text := coalesce(
    '{"today": "this_day", "tomorrow": "next_day", "yesterday": "last_day"}'::jsonb ->> (p_window ->> 'relative'),
    p_window ->> 'relative');
  period text[] := regexp_match(name, '^(this|next|last)_(day|week|month|quarter|year)$');
  counted text[] := regexp_match(name, '^(next|last|past)_(?:(\d+)_)?days$');
  span interval := coalesce(counted[2], p_window ->> 'n')::integer * interval '1 day';
  first_day timestamp;
  end_day timestamp;
begin
  if period is not null then
    span := case period[2] when 'quarter' then '3 months' else '1 ' || period[2] end;
    first_day := date_trunc(period[2], today) + span * case period[1] when 'next' then 1 when 'last' then -1 else 0 end;
    end_day := first_day + span;
  elsif counted is not null and span is not null then
    first_day := case counted[1] when 'next' then today when 'past' then today - span
      else today - span + interval '1 day' end;
    end_day := first_day + span;
  elsif name = 'year_to_date' then
    first_day := date_trunc('year', today);
    end_day := today + interval '1 day';
  elsif name = 'before_today' then
    end_day := today;
  else
    raise 'There is no date window "%".', p_window ->> 'relative' using errcode = '22023';
  end if;
  return case when p_as_instants
    then jsonb_build_object('from', first_day at time zone zone, 'to', end_day at time zone zone)
    else jsonb_build_object('from', first_day::date, 'to', end_day::date) end;
end $$;

create function store.range_sql(p_field jsonb, p_range jsonb) returns text language sql stable
return (
  select coalesce(string_agg(store.comparison_sql(p_field, bound.key, bound.value), ' and '), 'true')
  from jsonb_each(case when p_range ? 'relative'
    then store.window_bounds(p_range, store.time_kind(p_field) = 'datetime') else p_range end) bound
  where bound.value <> 'null');

create function store.is_filter_tree(p_filter jsonb) returns boolean language sql immutable
  return coalesce(jsonb_typeof(p_filter -> 'op') = 'string' and jsonb_typeof(p_filter -> 'args') = 'array', false);

create function store.node_sql(p_fields jsonb, p_node jsonb) returns text language plpgsql stable as $$
declare
  op text := p_node ->> 'op';
  given jsonb := p_node -> 'args' -> 1 -> 'const';
  field jsonb;
begin
  if op in ('and', 'or') then
    return (
      select '(' || coalesce(string_agg(store.node_sql(p_fields, node), format(' %s ', op)), (op = 'and')::text) || ')'
      from jsonb_array_elements(p_node -> 'args') node);
  elsif op = 'not' then
    return format('(not %s)', store.node_sql(p_fields, p_node -> 'args' -> 0));
  end if;
  field := store.known_field(p_fields, p_node -> 'args' -> 0 ->> 'field');
  return format('((%s) is true)', case op
    when 'ne' then format('(%s) is not true', store.comparison_sql(field, 'eq', given))
    when 'matches' then format('(%s #>> ''{}'') ~* %L', store.value_sql(field), given #>> '{}')
    when 'empty' then format('coalesce(%s in (''""'', ''[]''), true)', store.value_sql(field))
    when 'within' then store.range_sql(field, given)
    else store.comparison_sql(field, op, given) end);
end $$;

-- Any filter as a tree. In a where clause each field key has a value, a list of values, a range or a window.
create function store.as_tree(p_filter jsonb) returns jsonb language sql stable
return case when store.is_filter_tree(p_filter) then p_filter else jsonb_build_object('op', 'and', 'args', (
  select coalesce(jsonb_agg(jsonb_build_object('op', 'or', 'args', (
    select coalesce(jsonb_agg(jsonb_build_object(
      'op', case when jsonb_typeof(one) = 'object' and not one ? 'id' then 'within' else 'eq' end,
      'args', jsonb_build_array(jsonb_build_object('field', condition.key), jsonb_build_object('const', one)))), '[]')
    from jsonb_array_elements(case jsonb_typeof(condition.value)
      when 'array' then condition.value else jsonb_build_array(condition.value) end) one))), '[]')
  from jsonb_each(p_filter) condition)) end;

create function store.both_filters(p_one jsonb, p_other jsonb) returns jsonb language sql stable
  return jsonb_build_object('op', 'and', 'args', jsonb_build_array(store.as_tree(p_one), store.as_tree(p_other)));

-- The choices of a list, or the records that a link may lead to, whose names hold the words. Nobody finds a record by a
-- name that is withheld from them.
create function store.ids_named(p_field jsonb, p_words text) returns text[] language plpgsql stable as $$
declare
  choices_id uuid := store.choices_table_of(p_field);
  home store.records;
begin
  if choices_id is not null then
    return array(select id from store.records
      where table_id = choices_id and deleted_at is null and strpos(lower(data ->> 'name'), lower(p_words)) > 0);
  end if;
  select * into home from store.records
  where id = (p_field ->> 'relation_target')::uuid and organization_id in (select iam.my_orgs());
  if not found then
    return '{}';
  end if;
  return array(select id from store.rows_of(home.organization_id, home.id)
    where not locked and strpos(lower(document ->> store.title_key(home)), lower(p_words)) > 0);
end $$;

create function store.search_sql(p_field jsonb, p_words text) returns text language sql stable
return case when p_field ->> 'type' in ('list', 'relation')
  then format('document -> %L ?| %L::text[]', p_field ->> 'key', store.ids_named(p_field, p_words))
  else format('strpos(lower(document ->> %L), lower(%L)) > 0', p_field ->> 'key', p_words) end;

-- The search looks for its words in the fields that hold texts and numbers, and in the names that lists and links show.
create function store.condition_sql(p_fields jsonb, p_filter jsonb, p_search text) returns text language sql stable
return concat_ws(' and ', store.node_sql(p_fields, store.as_tree(p_filter)), case when trim(p_search) <> '' then (
  select '(' || coalesce(string_agg(store.search_sql(field, trim(p_search)), ' or '), 'false') || ')'
  from jsonb_array_elements(p_fields) field where field ->> 'type' in ('text', 'range', 'list', 'relation')) end);

-- What rows are sorted by: of a list the name that people read, since its choices are stored by their ids.
create function store.order_sql(p_field jsonb) returns text language sql stable
return case when store.choices_table_of(p_field) is null
  then store.comparable_sql(p_field, store.value_sql(p_field))
  else format('%L::jsonb -> (%s #>> ''{}'')', (
    select coalesce(jsonb_object_agg(id, data -> 'name'), '{}') from store.records
    where table_id = store.choices_table_of(p_field)), store.value_sql(p_field)) end;
