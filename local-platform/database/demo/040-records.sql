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

-- A number from 0 up to 1 that looks random, and is the same at every start.
create function pg_temp.chance(p_what text, p_number bigint) returns numeric language sql immutable
  as $$ select ('x' || substr(md5(p_what || p_number), 1, 7))::bit(28)::integer / 268435456.0 $$;

do $$
declare
  name_field jsonb := '[{"key": "name", "label": "Name", "type": "text", "required": true}]';
begin
  perform pg_temp.add_table('statuses', name_field, pg_temp.named('Open', 'Packed', 'Shipped', 'Returned'));
  perform pg_temp.add_table('boats', name_field, pg_temp.named('Marigold', 'Petrel', 'Skerry'));
  perform pg_temp.add_table('recipes', name_field, pg_temp.named('Rye loaf', 'Seed buns'));
end $$;

-- A year of orders, slowly growing. The first customers in this list buy the most, and only new orders are still open
-- or packed, but for a few that wait for goods.
do $$
declare
  customers jsonb[] := array(
    select jsonb_build_object('name', name, 'city', city) from (values
      ('Hillside Hotel', 'Graz'), ('Café Émile', 'Lyon'), ('Greenhouse Grocers', 'Ghent'), ('Fjord Foods', 'Bergen'),
      ('Alder & Finch', 'Bristol'), ('Zest Catering', 'Porto'), ('de Vries Kaas', 'Utrecht'),
      ('Isola Verde', 'Trieste'), ('Birchwood Deli', 'Leeds'), ('Ölmühle Brandt', 'Bremen'),
      ('Elm Street Market', 'Dublin'), ('Juniper Kitchen', 'Malmö')) customers (name, city));
  amount integer := pg_temp.demo('tables', 'orders', 'records')::integer;
  orders jsonb[] := array(
    select jsonb_build_object(
      'name', 'Order ' || 10000 + n,
      'customer', pg_temp.row_id('customers', 1 + floor(12 * power(pg_temp.chance('buyer', n), 1.5))::integer),
      'status', pg_temp.row_id('statuses', case
        when since in (45, 61) or since < 14 and since % 5 <> 4 then 1
        when since < 30 and since % 3 <> 0 then 2
        when since % 83 = 40 then 4
        else 3 end),
      'amount', 40 + floor(3600 * power(pg_temp.chance('amount', n), 3)) / 2,
      'ordered_on', pg_temp.hours_ago(hours)::date,
      '_hours', hours)
    from generate_series(1, amount) n, lateral (select amount - n as since) newest,
      lateral (select round((365 * 24 * power(since / amount::numeric, 1.15))::numeric, 2) as hours) times);
begin
  perform pg_temp.add_table('customers', '[
    {"key": "name", "label": "Name", "type": "text", "required": true},
    {"key": "city", "label": "City", "type": "text"}]', customers);
  perform pg_temp.add_table('orders', format('[
    {"key": "name", "label": "Order", "type": "text"},
    {"key": "customer", "label": "Customer", "type": "relation", "relation_target": "%s"},
    {"key": "status", "label": "Status", "type": "list", "required": true, "options_table_id": "%s"},
    {"key": "amount", "label": "Amount", "type": "range", "format": "currency", "unit": "EUR",
      "config": {"kind": "number"}},
    {"key": "ordered_on", "label": "Ordered on", "type": "range", "config": {"kind": "date"}},
    {"key": "note", "label": "Note", "type": "text", "config": {"multiline": true}}]',
    pg_temp.id_of('tables', 'customers'), pg_temp.id_of('tables', 'statuses'))::jsonb, orders);
end $$;

-- An order that comes without a name takes the next number.
create sequence private.order_numbers;
select setval('private.order_numbers', 10000 + pg_temp.demo('tables', 'orders', 'records')::integer);

create function private.number_order() returns trigger language plpgsql security definer as $$
begin
  new.data := new.data || jsonb_build_object('name', 'Order ' || nextval('private.order_numbers'));
  return new;
end $$;

do $$
begin
  execute format('create trigger numbered before insert on store.records for each row
    when (new.table_id = %L and not new.data ? ''name'') execute function private.number_order()',
    pg_temp.id_of('tables', 'orders'));
end $$;

analyze;
