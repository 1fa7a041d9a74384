-- The entity functions run as their caller, so each table's own row rule decides what they reach.

create function private.entity_type(p_token text) returns platform.entity_types language plpgsql stable as $$
declare
  entity platform.entity_types;
begin
  select * into entity from platform.entity_types where token = p_token;
  if not found then
    raise 'There is no entity type "%".', p_token using errcode = '22023';
  end if;
  return entity;
end $$;

create function private.entity_table(p_token text) returns regclass language sql stable
  return (select format('%I.%I', schema_name, table_name)::regclass from private.entity_type(p_token));

create function private.entity_columns(p_token text)
returns table (key text, type text, required boolean, writable boolean) language sql stable
begin atomic
  select attname::text, format_type(atttypid, null), attnotnull and not atthasdef,
    attname not in ('id', 'organization_id', 'version', 'created_by', 'created_at', 'updated_by', 'updated_at', 'deleted_at')
  from pg_attribute where attrelid = private.entity_table(p_token) and attnum > 0 and not attisdropped order by attnum;
end;

create function private.entity_column_type(p_token text, p_column text) returns text language plpgsql stable as $$
declare
  column_type text := (select type from private.entity_columns(p_token) where key = p_column);
begin
  if column_type is null then
    raise 'The entity type "%" has no column "%".', p_token, p_column using errcode = '22023';
  end if;
  return column_type;
end $$;

create function private.entity_row(p_row jsonb) returns jsonb language sql immutable
  return p_row || jsonb_build_object('_state', jsonb_build_object('archived', p_row ->> 'deleted_at' is not null));

-- One leaf of a filter as a condition. The column is checked and every value is quoted.
create function private.entity_condition(p_token text, p_leaf jsonb) returns text language plpgsql stable as $$
declare
  name text := p_leaf ->> 'column';
  column_type text := private.entity_column_type(p_token, name);
  comparison text := '{"eq": "=", "neq": "is distinct from", "lt": "<", "lte": "<=", "gt": ">", "gte": ">="}'::jsonb
    ->> (p_leaf ->> 'op');
  condition text := case
    when comparison is not null then format('%I %s %L::%s', name, comparison, p_leaf ->> 'value', column_type)
    when p_leaf ->> 'op' = 'contains' then format('strpos(lower(%I::text), lower(%L)) > 0', name, p_leaf ->> 'value')
    when p_leaf ->> 'op' = 'empty' then format('coalesce(%I::text, '''') = ''''', name)
    when p_leaf ->> 'op' = 'in' then
      format('%I = any (%L::%s[])', name, array(select jsonb_array_elements_text(p_leaf -> 'values')), column_type)
  end;
begin
  if condition is null then
    raise 'There is no filter operator "%".', p_leaf ->> 'op' using errcode = '22023';
  end if;
  return format('(%s) is %s true', condition, case when p_leaf -> 'negated' = 'true' then 'not' end);
end $$;

-- Sorts by one column, empty values last, then by id. The cursor names the last row, so pages hold while rows come and go.
create function platform.entity_list_scoped(
  p_entity_type text, p_scope jsonb default null, p_filter jsonb default '{}', p_search text default null,
  p_sort jsonb default null, p_archived text default 'active', p_page_size integer default null,
  p_after text default null, p_with_total boolean default true
) returns jsonb language plpgsql stable as $$
declare
  page_size integer := least(greatest(coalesce(p_page_size, 50), 1), 1000);
  sort_column text := coalesce(p_sort -> 0 ->> 'column', 'created_at');
  sort_type text := private.entity_column_type(p_entity_type, sort_column);
  descending boolean := p_sort -> 0 is null or coalesce(p_sort -> 0 ->> 'dir', 'asc') = 'desc';
  last_row jsonb := p_after::jsonb;
  matching text;
  beyond text := 'true';
  page jsonb;
  total bigint;
begin
  matching := format('%s where %s', private.entity_table(p_entity_type), concat_ws(' and ',
    case p_archived when 'archived' then 'deleted_at is not null' when 'all' then 'true' else 'deleted_at is null' end,
    'organization_id = ' || quote_literal(p_scope ->> 'organization_id'),
    case when p_scope ->> 'kind' = 'mine' then 'created_by = auth.uid()' end,
    case when trim(p_search) <> '' then private.entity_condition(p_entity_type, jsonb_build_object(
      'column', (private.entity_type(p_entity_type)).title_column, 'op', 'contains', 'value', trim(p_search))) end,
    (select string_agg(private.entity_condition(p_entity_type, leaf), ' and ')
      from jsonb_array_elements(p_filter -> 'all') leaf)));
  if last_row ->> 'value' is not null then
    beyond := format('(%1$I %2$s %3$L::%4$s or %1$I is null or (%1$I = %3$L::%4$s and id > %5$L))',
      sort_column, case when descending then '<' else '>' end, last_row ->> 'value', sort_type, last_row ->> 'id');
  elsif last_row is not null then
    beyond := format('%I is null and id > %L', sort_column, last_row ->> 'id');
  end if;
  execute format('select coalesce(jsonb_agg(private.entity_row(to_jsonb(page))), ''[]'')
    from (select * from %s and %s order by %I %s nulls last, id limit %s) page',
    matching, beyond, sort_column, case when descending then 'desc' end, page_size + 1) into page;
  if p_with_total then
    execute format('select count(*) from %s', matching) into total;
  end if;
  return jsonb_build_object(
    'rows', page - page_size, 'total', total, 'total_is_capped', false, 'has_more', page -> page_size is not null,
    'next_after', case when page -> page_size is not null then
      jsonb_build_object('value', page -> (page_size - 1) -> sort_column, 'id', page -> (page_size - 1) -> 'id')::text end,
    'sort_ignored', coalesce(jsonb_path_query_array(p_sort, '$[1 to last].column'), '[]'));
end $$;

create function platform.entity_get(p_entity_type text, p_ids uuid[]) returns jsonb language plpgsql stable as $$
declare
  found_rows jsonb;
begin
  execute format('select coalesce(jsonb_agg(private.entity_row(to_jsonb(entity)) order by array_position($1, id)), ''[]'')
    from %s entity where id = any ($1)', private.entity_table(p_entity_type)) into found_rows using p_ids;
  return jsonb_build_object('rows', found_rows);
end $$;

create function platform.entity_columns(p_token text, p_organization_id uuid default null)
returns jsonb language sql stable
begin atomic
  select private.require_member(p_organization_id) where p_organization_id is not null;
  select jsonb_build_object(
    'label', (private.entity_type(p_token)).label,
    'can_create', has_table_privilege(private.entity_table(p_token), 'insert'),
    'can_update', has_table_privilege(private.entity_table(p_token), 'update'),
    'columns', (
      -- `initcap` fails under the default collation: PGlite's ICU has no data for finding words.
      select jsonb_agg(to_jsonb(c) || jsonb_build_object(
        'label', initcap(replace(c.key, '_', ' ') collate "C"), 'origin', 'standard'))
      from private.entity_columns(p_token) c));
end;
