-- A document may say in `_hours` how long ago it was made. All its dates then count from the platform's start.
create function pg_temp.add_table(p_key text, p_fields jsonb, p_documents jsonb[]) returns void language sql as $$
  insert into store.records (id, organization_id, table_id, data, created_by)
  select (t ->> 'id')::uuid, (t ->> 'organizationId')::uuid, store.table_kernel_id(),
    jsonb_build_object('name', t -> 'name', 'slug', p_key, 'title_field', p_fields -> 0 -> 'key'),
    pg_temp.id_of('people', 'ada')
  from pg_temp.demo('tables', p_key) t;

  insert into store.records (id, organization_id, table_id, data, created_by)
  select pg_temp.row_id(p_key || ' field', n), (t ->> 'organizationId')::uuid, store.field_kernel_id(),
    jsonb_build_object('entity_definition_id', t -> 'id', 'sort', n, 'multi', false, 'required', false, 'config', '{}'::jsonb)
      || field,
    pg_temp.id_of('people', 'ada')
  from pg_temp.demo('tables', p_key) t, jsonb_array_elements(p_fields) with ordinality fields (field, n);

  insert into store.records (id, organization_id, table_id, data, created_by, created_at, updated_at)
  select pg_temp.row_id(p_key, n), (t ->> 'organizationId')::uuid, (t ->> 'id')::uuid, document - '_hours',
    pg_temp.id_of('people', 'ada'), made, made
  from pg_temp.demo('tables', p_key) t, unnest(p_documents) with ordinality documents (document, n),
    lateral (select coalesce(pg_temp.hours_ago((document ->> '_hours')::numeric),
      timestamptz '2025-03-01Z' + n * interval '1 hour') as made) times;

  insert into private.demo_dated
  select pg_temp.row_id(p_key, n), array(select field ->> 'key' from jsonb_array_elements(p_fields) field
    where field -> 'config' ->> 'kind' in ('date', 'datetime'))
  from unnest(p_documents) with ordinality documents (document, n) where document ? '_hours';
$$;

create function pg_temp.named(variadic p_names text[]) returns jsonb[] language sql immutable
  as $$ select array(select jsonb_build_object('name', name) from unnest(p_names) name) $$;

do $$
declare
  name_field jsonb := '[{"key": "name", "label": "Name", "type": "text", "required": true}]';
begin
  perform pg_temp.add_table('statuses', name_field, pg_temp.named('Open', 'Packed', 'Shipped'));
  perform pg_temp.add_table('boats', name_field, pg_temp.named('Marigold', 'Petrel', 'Skerry'));
  perform pg_temp.add_table('recipes', name_field, pg_temp.named('Rye loaf', 'Seed buns'));
end $$;

do $$
declare
  customers jsonb[] := array(
    select jsonb_build_object('name', name, 'city', city) from (values
      ('Alder & Finch', 'Bristol'), ('Birchwood Deli', 'Leeds'), ('Café Émile', 'Lyon'), ('de Vries Kaas', 'Utrecht'),
      ('Elm Street Market', 'Dublin'), ('Fjord Foods', 'Bergen'), ('Greenhouse Grocers', 'Ghent'),
      ('Hillside Hotel', 'Graz'), ('Isola Verde', 'Trieste'), ('Juniper Kitchen', 'Malmö'),
      ('Ölmühle Brandt', 'Bremen'), ('Zest Catering', 'Porto')) customers (name, city));
  orders jsonb[] := array(
    select jsonb_build_object(
      'name', 'Order ' || 10000 + n,
      'customer', pg_temp.row_id('customers', 1 + n * 5 % 12),
      'status', pg_temp.row_id('statuses', 1 + n % 7 % 3),
      'amount', 40 + n * 137 % 960,
      'ordered_on', date '2025-03-01' + n / 8)
    from generate_series(1, pg_temp.demo('tables', 'orders', 'records')::integer) n);
begin
  perform pg_temp.add_table('customers', '[
    {"key": "name", "label": "Name", "type": "text", "required": true},
    {"key": "city", "label": "City", "type": "text"}]', customers);
  perform pg_temp.add_table('orders', format('[
    {"key": "name", "label": "Name", "type": "text", "required": true},
    {"key": "customer", "label": "Customer", "type": "relation", "relation_target": "%s"},
    {"key": "status", "label": "Status", "type": "list", "options_table_id": "%s"},
    {"key": "amount", "label": "Amount", "type": "range", "config": {"kind": "number"}},
    {"key": "ordered_on", "label": "Ordered on", "type": "range", "config": {"kind": "date"}},
    {"key": "note", "label": "Note", "type": "text", "config": {"multiline": true}}]',
    pg_temp.id_of('tables', 'customers'), pg_temp.id_of('tables', 'statuses'))::jsonb, orders);
end $$;

analyze;
