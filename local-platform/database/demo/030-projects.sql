-- The same id at every start, spread like random ones.
create function pg_temp.row_id(p_kind text, p_number bigint) returns uuid language sql immutable
  as $$ select overlay(overlay(md5(p_kind || p_number) placing '4' from 13) placing '8' from 17)::uuid $$;

create function pg_temp.in_turn(p_number bigint, variadic p_words text[]) returns text language sql immutable
  as $$ select p_words[1 + (p_number - 1) % cardinality(p_words)] $$;

-- Capitals, small letters and accents begin the names, so that a wrong collation shows.
insert into projects.projects (id, organization_id, name, description, status, priority, tags, settings, target_date,
  created_by, created_at, updated_at)
select pg_temp.row_id(key, n), pg_temp.id_of('organizations', key),
  pg_temp.in_turn(n, 'Autumn catalogue', 'barcode labels', 'Cold storage', 'Étagère display', 'eCommerce launch',
    'Warehouse move', 'Zürich fair') || ' ' || n,
  case when n % 3 <> 0 then pg_temp.in_turn(n, 'Agree the budget with suppliers.', 'Waiting for the new shelves.') end,
  pg_temp.in_turn(n, 'active', 'planned', 'active', 'done'),
  nullif(n % 5, 0),
  string_to_array(pg_temp.in_turn(n, 'retail', 'retail,export', ''), ','),
  jsonb_build_object('billable', n % 2 = 0),
  date '2026-01-01' + n % 365,
  pg_temp.id_of('people', case when key = 'northwind' and n % 2 = 0 then 'ben' else 'ada' end),
  made, made
from jsonb_each(pg_temp.demo('projectCounts')), generate_series(1, value::integer) n,
  lateral (select timestamptz '2025-03-01Z' + n * interval '1 hour' as made) times;
