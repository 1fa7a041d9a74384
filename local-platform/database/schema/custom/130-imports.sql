create table store.imports (
  id uuid primary key default gen_random_uuid(),
  organization_id uuid not null references iam.organizations,
  table_id uuid not null references store.records on delete cascade,
  format text not null,
  source_name text,
  source_columns text[] not null,
  file_hash text,
  file_bytes bigint,
  policy jsonb not null,
  dedupe_key text,
  mapping jsonb not null default '{}',
  created_by uuid not null default auth.uid(),
  created_at timestamptz not null default now(),
  finished_at timestamptz
);
call private.open_to_members('store.imports', 'select, insert, update');

-- What became of each row. It holds the file's own values, so only whoever imported them reads it.
create table store.import_rows (
  import_id uuid references store.imports on delete cascade,
  "row" integer,
  outcome text not null check (outcome in ('landed', 'duplicate', 'refused')),
  reason text,
  source jsonb not null,
  primary key (import_id, "row")
);
alter table store.import_rows enable row level security;
create policy own on store.import_rows
  using (exists (select from store.imports where id = import_id and created_by = auth.uid()));
grant select, insert on store.import_rows to authenticated;

create function store.import_counts(p_import_id uuid, p_after_row integer default 0)
returns jsonb language sql stable security definer
return (
  select jsonb_build_object('rows_seen', count(*), 'rows_written', count(*) filter (where outcome = 'landed'),
    'rows_duplicate', count(*) filter (where outcome = 'duplicate'),
      'rows_refused', count(*) filter (where outcome = 'refused'))
  from store.import_rows where import_id = p_import_id and "row" > p_after_row);

create function store.own_import(p_organization_id uuid, p_import_id uuid)
returns store.imports language plpgsql stable as $$
declare
  run store.imports;
begin
  select * into run from store.imports
  where id = p_import_id and organization_id = p_organization_id and created_by = auth.uid();
  if not found then
    raise 'You have begun no import %.', p_import_id using errcode = '02000';
  end if;
  return run;
end $$;

create function store.field_for_header(p_fields jsonb, p_header text) returns jsonb language sql immutable
return (
  select field from jsonb_array_elements(p_fields) field
  where field ->> 'key' = store.key_of(p_header)
    or store.plain_words(field ->> 'label') = store.plain_words(p_header) limit 1);

-- The number in a cell as people write them: with a money or percent sign, and commas between the thousands.
create function store.written_number(p_text text) returns numeric language sql immutable
return (
  select case when digits ~ '^[+-]?(\d+|\d{1,3}(,\d{2,3})*,\d{3}|(?=\.))(\.\d+)?$' then replace(digits, ',', '')::numeric end
  from regexp_replace(p_text, '\s|%|[A-Z]{0,3}[$€£¥₹₩₽]', '', 'g') bare,
    regexp_replace(bare, '^\((.+)\)$', '-\1') digits);

-- Nothing for a word that is neither a yes nor a no.
create function store.written_yes(p_text text) returns boolean language sql immutable
return case when lower(p_text) in ('yes', 'y', 'true', 'on', 'x', '1', '✓', '✔', 'checked', 'done') then true
  when lower(p_text) in ('no', 'n', 'false', 'off', '0', '✗', '✘', 'unchecked') then false end;

-- The database would also read words such as "tomorrow", so a date needs a digit.
create function store.is_written_date(p_text text) returns boolean language sql stable
  return p_text ~ '\d' and pg_input_is_valid(p_text, 'timestamptz');

-- Postcodes and long order numbers would lose digits as numbers.
create function store.is_number(p_text text) returns boolean language sql immutable
return store.written_number(p_text) is not null and p_text !~ '^\D*0\d'
  and (length(regexp_replace(p_text, '\D', '', 'g')) <= 15
    or store.written_number(p_text)::float8::text::numeric = store.written_number(p_text));

create function store.money_sign(p_text text) returns text language sql immutable
  return substring(p_text from '[A-Z]{0,3}[$€£¥₹₩₽]');

-- The kind that all of a column's filled samples are of.
create function store.sampled_kind(p_samples jsonb) returns text language sql stable
return (
  select case when bool_and(store.is_number(sample)) then case
      when count(*) = count(store.money_sign(sample)) and min(store.money_sign(sample)) = max(store.money_sign(sample))
        then 'currency' when bool_and(sample ~ '%') then 'percent'
      when bool_and(sample !~ '[$€£¥₹₩₽%]') then 'number' else 'text' end
    when bool_and(store.is_written_date(sample) and sample !~ '^\d+$') then 'date'
    when bool_and(store.written_yes(sample) is not null) then 'checkbox' else 'text' end
  from jsonb_array_elements_text(p_samples) given, trim(given) sample where sample <> '');

-- The currency of a column of amounts.
create function store.sampled_unit(p_samples jsonb) returns jsonb language sql stable
return case when store.sampled_kind(p_samples) = 'currency' then (
  select jsonb_build_object('unit', min(store.money_sign(sample))) from jsonb_array_elements_text(p_samples) sample)
  else '{}' end;

create function custom.io_import_plan(p_organization_id uuid, p_table_id uuid, p_columns jsonb)
returns jsonb language sql stable
return (
  select jsonb_build_object(
    'fields', (
      select coalesce(jsonb_agg(jsonb_build_object(
        'key', field -> 'key', 'label', field -> 'label', 'field_id', field -> 'id', 'type', field -> 'type')), '[]')
      from jsonb_array_elements(fields) field),
    'columns', (
      select coalesce(jsonb_agg(given || store.sampled_unit(given -> 'samples') || jsonb_build_object('matched', field is not null, 'field_key', field -> 'key',
        'field_id', field -> 'id', 'label', coalesce(field -> 'label', given -> 'header'),
        'type', coalesce(field ->> 'type', store.sampled_kind(given -> 'samples')),
        'why', case when field is null then 'No column has this name yet.' else 'It has the same name.' end)), '[]')
      from jsonb_array_elements(p_columns) given, store.field_for_header(fields, given ->> 'header') field))
  from store.table_in(p_organization_id, p_table_id) home, store.fields_of(home.id) fields);

create function custom.io_import_declare_columns(p_organization_id uuid, p_table_id uuid, p_rows jsonb, p_mapping jsonb)
returns jsonb language plpgsql as $$
declare
  header text;
  samples jsonb;
  spec jsonb;
  added jsonb := '[]';
  mapping jsonb := '{}';
begin
  for header in select distinct jsonb_object_keys(store.without_keys(one, p_mapping))
    from jsonb_array_elements(p_rows) one order by 1 loop
    select jsonb_agg(one -> header) into samples from jsonb_array_elements(p_rows) one where one ? header;
    spec := store.sampled_unit(samples) || jsonb_build_object('label', header, 'type', store.sampled_kind(samples),
      'key', (
        select key from generate_series(1, 1000) n,
          concat_ws('_', coalesce(store.key_of(header), 'column'), nullif(n, 1)) key
        where store.find_field(store.fields_of(p_table_id), key) is null order by n limit 1));
    added := added || (spec || jsonb_build_object('field_id',
      custom.field_declare(p_organization_id, p_table_id, spec)));
    mapping := mapping || jsonb_build_object(header, spec -> 'key');
  end loop;
  return jsonb_build_object('columns_added', added, 'mapping', mapping);
end $$;

create function custom.io_import_begin(
  p_organization_id uuid, p_table_id uuid, p_format text, p_source_name text, p_source_columns text[], p_file_hash text,
  p_policy jsonb, p_dedupe_key text, p_file_bytes bigint, p_force boolean
) returns jsonb language plpgsql as $$
declare
  run_id uuid;
begin
  perform store.table_in(p_organization_id, p_table_id);
  perform store.known_field(store.fields_of(p_table_id), p_dedupe_key) where p_dedupe_key is not null;
  select id into run_id from store.imports
  where table_id = p_table_id and file_hash = p_file_hash and finished_at is not null;
  if found and not p_force then
    return jsonb_build_object('import_id', run_id, 'already', true,
     'message',  'These rows were imported into this table before.');
  end if;
  insert into store.imports (organization_id, table_id, format, source_name, source_columns, file_hash, file_bytes,
    policy, dedupe_key)
  values (p_organization_id, p_table_id, p_format, p_source_name, p_source_columns, p_file_hash, p_file_bytes, p_policy,
    p_dedupe_key)
  returning id into run_id;
  return jsonb_build_object('import_id', run_id, 'already', false, 'message', 'The import has begun.',
    'rows_per_call', 200);
end $$;

-- The currency that a sign or a code names.
create function store.currency_code(p_name text) returns text language sql immutable
return coalesce('{"$": "USD", "US$": "USD", "C$": "CAD", "CA$": "CAD", "A$": "AUD", "R$": "BRL", "€": "EUR", "£": "GBP",
  "¥": "JPY", "₹": "INR", "₩": "KRW", "₽": "RUB"}'::jsonb ->> trim(p_name), upper(trim(p_name)));

-- An amount of another currency is none of this field's: it would silently change its worth.
create function store.is_other_money(p_field jsonb, p_text text) returns boolean language sql immutable
return coalesce(p_field ->> 'format' = 'currency' and store.currency_code(nullif(trim(p_field ->> 'unit'), ''))
  <> store.currency_code(coalesce(substring(p_text from '(?i)^[a-z]{3}(?=[\s\d])|(?<=[\s\d])[a-z]{3}$'),
    store.money_sign(p_text))), false);

-- A cell's text as its field's kind of value. What is none stays a text, for the field to refuse in words.
create function store.cell_value(p_field jsonb, p_text text) returns jsonb language sql stable
return case
  when p_field -> 'multi' = 'true' then to_jsonb(regexp_split_to_array(p_text, '\s*[,;]\s*'))
  when p_field ->> 'type' = 'boolean' then coalesce(to_jsonb(store.written_yes(p_text)), to_jsonb(p_text))
  when p_field ->> 'type' <> 'range' then to_jsonb(p_text)
  when store.is_other_money(p_field, p_text) then to_jsonb(p_text)
  -- The field says its currency itself, so that a code beside the amount adds nothing.
  when store.time_kind(p_field) is null then coalesce(
    to_jsonb(store.written_number(regexp_replace(p_text, '^[a-z]{3}(?=[\s\d])|(?<=[\s\d])[a-z]{3}$', '', 'gi'))),
    to_jsonb(p_text))
  when not store.is_written_date(p_text) then to_jsonb(p_text)
  when store.time_kind(p_field) = 'date' then to_jsonb(p_text::timestamp::date) else to_jsonb(p_text::timestamptz) end;

-- Answers "landed" or "duplicate"; a refusal is raised. With the policy "update", a duplicate takes the row's values.
create function store.import_row(p_run store.imports, p_fields jsonb, p_source jsonb, p_mapping jsonb)
returns text language plpgsql as $$
declare
  document jsonb := (
    select coalesce(jsonb_object_agg(field ->> 'key', store.cell_value(field, trim(cell.value))), '{}')
    from jsonb_each_text(p_source) cell join jsonb_each_text(p_mapping) mapped
      using (key), store.known_field(p_fields, mapped.value) field
    where trim(cell.value) <> '');
  same_id uuid;
begin
  if document ? p_run.dedupe_key then
    same_id := custom.promoted_read(p_run.organization_id, p_run.table_id, p_run.dedupe_key,
      document -> p_run.dedupe_key) ->> 0;
  end if;
  if same_id is null then
    perform custom.record_write(p_run.organization_id, p_run.table_id, document);
    return 'landed';
  end if;
  perform custom.record_update(p_run.organization_id, same_id, document)
    where p_run.policy ->> 'on_duplicate' = 'update';
  return 'duplicate';
end $$;

-- A refused row does not stop the others. The counts are this batch's.
create function custom.io_import_rows(p_organization_id uuid, p_import_id uuid, p_rows jsonb, p_mapping jsonb)
returns jsonb language plpgsql as $$
declare
  run store.imports := store.own_import(p_organization_id, p_import_id);
  fields jsonb := store.fields_of(run.table_id);
  rows_before integer;
  given record;
begin
  -- Also holds the import, so that no other batch and no end of it comes between.
  update store.imports set mapping = mapping || p_mapping where id = run.id and finished_at is null;
  if not found then
    raise 'This import is finished.' using errcode = '55000';
  end if;
  rows_before := store.import_counts(run.id) ->> 'rows_seen';
  for given in select value, rows_before + n as number
    from jsonb_array_elements(p_rows) with ordinality batch (value, n) loop
    begin
      insert into store.import_rows values (run.id, given.number, store.import_row(run, fields, given.value, p_mapping),
        null, given.value);
    exception when integrity_constraint_violation then
      insert into store.import_rows values (run.id, given.number, 'refused', sqlerrm, given.value);
    end;
  end loop;
  return store.import_counts(run.id, rows_before) || jsonb_build_object('outcomes', (
    select coalesce(jsonb_agg(to_jsonb(one) - 'import_id' order by "row"), '[]')
    from store.import_rows one where import_id = run.id and "row" > rows_before));
end $$;

create function custom.io_import_finish(p_organization_id uuid, p_import_id uuid, p_unmapped text)
returns jsonb language plpgsql as $$
declare
  run store.imports := store.own_import(p_organization_id, p_import_id);
  counts jsonb;
begin
  update store.imports set finished_at = coalesce(finished_at, now()) where id = run.id returning * into run;
  -- Only now, since a batch may have been on its way.
  counts := store.import_counts(run.id);
  return counts || jsonb_build_object(
    'message', format('%s of %s rows were written; %s were there already and %s were refused.',
      counts -> 'rows_written', counts -> 'rows_seen', counts -> 'rows_duplicate', counts -> 'rows_refused'),
    'proposals', (
      select coalesce(jsonb_agg(jsonb_build_object('header', header)), '[]') from unnest(run.source_columns) header
      where p_unmapped = 'propose' and not run.mapping ? header));
end $$;

create function custom.io_imports(p_organization_id uuid, p_table_id uuid, p_limit integer)
returns jsonb language sql stable
begin atomic
  select store.table_in(p_organization_id, p_table_id);
  select coalesce(jsonb_agg(to_jsonb(run) || store.import_counts(run.import_id)), '[]') from (
    select id as import_id, format, source_name, file_bytes, created_at, finished_at from store.imports
    where table_id = p_table_id order by created_at desc limit p_limit) run;
end;

create function custom.io_import_report(p_organization_id uuid, p_import_id uuid, p_state text, p_limit integer)
returns jsonb language sql stable
begin atomic
  select store.own_import(p_organization_id, p_import_id);
  select jsonb_build_object('import_id', p_import_id, 'total', count(*), 'kept', least(count(*), p_limit),
    'rows', coalesce(to_jsonb((array_agg(to_jsonb(one) - 'import_id' order by "row"))[:p_limit]), '[]'),
    'note', case when count(*) > p_limit then format('Only the first %s rows are shown.', p_limit) end)
  from store.import_rows one where import_id = p_import_id and outcome = p_state;
end;
