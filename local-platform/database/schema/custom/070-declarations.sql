-- Making tables and fields, and the tables that hold their choices.

create function store.key_of(p_words text) returns text language sql immutable
  return nullif(trim(both '_' from regexp_replace(
    regexp_replace(lower(normalize(p_words, nfd)), '[\u0300-\u036f]', '', 'g'), '[^a-z0-9]+', '_', 'g')), '');

-- A declared kind as the behaviour and format that are stored.
create function store.stored_field(p_spec jsonb) returns jsonb language sql stable
return (
  select '{"type": "text", "multi": false, "required": false}'
    || (p_spec - '{options, options_add, id, kind, allowed_types}'::text[])
    || (kind - 'config')
    || jsonb_build_object('config', coalesce(kind -> 'config', '{}') || coalesce(p_spec -> 'config', '{}')
      || jsonb_strip_nulls(jsonb_build_object('kind', p_spec -> 'kind', 'allowed_types', p_spec -> 'allowed_types')))
  from coalesce('{
    "string": {"type": "text"}, "long_text": {"type": "text", "format": "long"}, "json": {"type": "text",
      "format": "json"},
    "email": {"type": "text", "format": "email"}, "phone": {"type": "text", "format": "phone"},
    "url": {"type": "text", "format": "url"}, "button": {"type": "text", "format": "button"},
    "checkbox": {"type": "boolean"}, "number": {"type": "range", "config": {"kind": "number"}},
    "currency": {"type": "range", "format": "currency"}, "percent": {"type": "range", "format": "percent"},
    "date": {"type": "range", "config": {"kind": "date"}}, "datetime": {"type": "range",
      "config": {"kind": "datetime"}},
    "select": {"type": "list"}, "multi_select": {"type": "list", "multi": true},
    "entity_reference": {"type": "relation"}, "lookup": {"type": "formula"}, "rollup": {"type": "formula"}
  }'::jsonb -> (p_spec ->> 'type'), '{}') kind);

create function store.add_choices(p_organization_id uuid, p_list_id uuid, p_words jsonb)
returns void language plpgsql as $$
declare
  words text;
begin
  perform store.table_in(p_organization_id, p_list_id);
  for words in select trim(coalesce(item ->> 'label', item #>> '{}'))
    from jsonb_array_elements(store.items(p_words)) item loop
    if words <> '' and store.choice_of(p_list_id, words) is null then
      perform store.add(p_organization_id, p_list_id, jsonb_build_object('name', words));
    end if;
  end loop;
end $$;

-- Makes a list hold these choices: words, or `{id, label}` to rename one. The others are archived, so that the
-- records which hold them keep their words.
create function store.set_choices(p_organization_id uuid, p_list_id uuid, p_items jsonb) returns void language sql
begin atomic
  select store.require_whole_table(store.table_in(p_organization_id, p_list_id));
  update store.records choice set data = choice.data
    || jsonb_build_object('name', item -> 'label'), deleted_at = null, deleted_by = null
  from jsonb_array_elements(p_items) item
  where choice.table_id = p_list_id and choice.id::text = item ->> 'id' and item ->> 'label' <> ''
    and (choice.data -> 'name' <> item -> 'label' or choice.deleted_at is not null);
  select store.add_choices(p_organization_id, p_list_id, p_items);
  update store.records choice set deleted_at = now(), deleted_by = auth.uid()
  where choice.table_id = p_list_id and choice.deleted_at is null and not exists (
    select from jsonb_array_elements(p_items) item
    where store.plain_words(choice.data ->> 'name') = store.plain_words(coalesce(item ->> 'label', item #>> '{}')));
end;

-- A field reads its list of choices past what that table withholds, and takes it along when its own table moves.
create function store.check_field_targets(p_organization_id uuid, p_field jsonb) returns void language plpgsql as $$
declare
  list_id uuid := store.choices_table_of(p_field);
begin
  if not pg_input_is_valid(p_field ->> 'relation_target', 'uuid') then
    raise 'A relation names the table that it points at by its id.' using errcode = '22023';
  elsif list_id is not null then
    perform store.require_whole_table(store.table_in(p_organization_id, list_id, true));
  end if;
end $$;

create function custom.field_declare(p_organization_id uuid, p_table_id uuid, p_spec jsonb)
returns uuid language plpgsql as $$
declare
  fields jsonb := store.fields_of(p_table_id);
  key text := coalesce(p_spec ->> 'key', store.key_of(p_spec ->> 'label'));
  field jsonb := jsonb_build_object('label', key, 'sort', 10 * (jsonb_array_length(fields) + 1))
    || store.stored_field(p_spec) || jsonb_build_object('key', key, 'entity_definition_id', p_table_id);
  list_id uuid := store.choices_table_of(field);
begin
  perform store.require_whole_table(store.table_in(p_organization_id, p_table_id));
  if (key ~ '^[a-z0-9][a-z0-9_]*$') is not true then
    raise 'A field needs a key of small letters, digits and underscores.' using errcode = '22023';
  elsif fields @> jsonb_build_array(jsonb_build_object('key', key)) then
    raise 'This table has a field "%" already.', key using errcode = '23505';
  elsif field ->> 'type' not in ('text', 'boolean', 'range', 'list', 'relation', 'formula') then
    raise 'There is no field type "%".', field ->> 'type' using errcode = '22023';
  end if;
  perform store.check_field_targets(p_organization_id, field);
  if field ->> 'type' = 'list' then
    if list_id is null then
      list_id := store.add(p_organization_id, store.table_kernel_id(), jsonb_build_object(
        'name', field -> 'label', 'kind', 'list', 'kept_for', 'choices', 'title_field', 'name',
          'used_in_table_id', p_table_id));
      perform custom.field_declare(p_organization_id, list_id, '{"key": "name", "label": "Name", "required": true}');
    end if;
    perform store.add_choices(p_organization_id, list_id, p_spec -> 'options');
    field := jsonb_set(field, '{config, options_table_id}', to_jsonb(list_id));
  end if;
  return store.add(p_organization_id, store.field_kernel_id(), field);
end $$;

create function custom.field_declare_many(p_organization_id uuid, p_table_id uuid, p_specs jsonb)
returns jsonb language sql
return (
  select coalesce(jsonb_agg(custom.field_declare(p_organization_id, p_table_id, spec)), '[]')
  from jsonb_array_elements(p_specs) spec);

-- The patch's `config` is laid over the field's, which also names its list of choices.
create function custom.field_update(p_organization_id uuid, p_field_id uuid, p_patch jsonb)
returns jsonb language plpgsql as $$
declare
  stored jsonb := store.field_in(p_organization_id, p_field_id) - 'id';
  home_id uuid := (store.changeable(p_organization_id, p_field_id)).organization_id;
  field jsonb := stored || (p_patch - '{options, options_add}'::text[]) || jsonb_build_object('config',
    coalesce(stored -> 'config', '{}') || coalesce(nullif(p_patch -> 'config', 'null'), '{}'));
  list_id uuid := store.choices_table_of(field);
begin
  if p_patch ?| '{key, type, multi, entity_definition_id}' then
    raise 'The values that are stored depend on a field''s key and type, so those cannot be changed.'
      using errcode = '0A000';
  elsif p_patch ?| '{options, options_add}' and list_id is null then
    raise 'This field has no choices.' using errcode = '22023';
  end if;
  perform store.check_field_targets(home_id, field) where p_patch ?| '{config, options_table_id, relation_target}';
  perform store.set_choices(home_id, list_id, p_patch -> 'options') where p_patch ? 'options';
  perform store.add_choices(home_id, list_id, p_patch -> 'options_add') where p_patch ? 'options_add';
  update store.records set data = field where id = p_field_id;
  return store.written_json(p_field_id);
end $$;

create function custom.record_update_adding_choices(
  p_organization_id uuid, p_record_id uuid, p_patch jsonb, p_add jsonb, p_expected_version integer default null
) returns jsonb language sql
begin atomic
  select store.add_choices(p_organization_id,
    store.choices_table_of(store.known_field(store.fields_of(custom.record_table(p_organization_id, p_record_id)),
      key)), value)
  from jsonb_each(p_add);
  select custom.record_update(p_organization_id, p_record_id, p_patch, p_expected_version);
end;

-- A live table comes before an archived one. An archived one tells no more than that it is.
create function custom.table_find(p_organization_id uuid, p_slug text, p_name text, p_kept_for text default null)
returns jsonb language sql stable
return (
  select jsonb_build_object('id', id) || case when deleted_at is null then jsonb_build_object('document', document)
    else jsonb_build_object('archived', true, 'archived_at', deleted_at) end
  from store.rows_of(p_organization_id, store.table_kernel_id(), null, null)
  where (document ->> 'slug' = p_slug or store.plain_words(document ->> 'name') = store.plain_words(p_name))
    and (p_kept_for is null or document ->> 'kept_for' = p_kept_for)
  order by deleted_at desc nulls first, place limit 1);

create function custom.table_create(p_organization_id uuid, p_spec jsonb, p_fields jsonb)
returns jsonb language plpgsql as $$
declare
  slug text := coalesce(p_spec ->> 'slug', store.key_of(p_spec ->> 'name'));
  new_id uuid;
begin
  if coalesce(trim(p_spec ->> 'name'), '') = '' then
    raise 'A table needs a name.' using errcode = '22023';
  elsif custom.table_find(p_organization_id, slug, null) ? 'document' then
    raise 'This organization has a table "%" already.', slug using errcode = '23505';
  end if;
  new_id := store.add(p_organization_id, store.table_kernel_id(),
    jsonb_build_object('title_field', p_fields -> 0 -> 'key') || (p_spec - 'fields')
      || jsonb_build_object('slug', slug));
  perform custom.field_declare_many(p_organization_id, new_id, p_fields);
  return jsonb_build_object('table_id', new_id, 'home_id', p_spec -> 'home_id');
end $$;

create function custom.table_ensure(p_organization_id uuid, p_spec jsonb) returns jsonb language plpgsql as $$
declare
  there jsonb := custom.table_find(p_organization_id, coalesce(p_spec ->> 'slug', store.key_of(p_spec ->> 'name')),
    null);
  found_id uuid := there ->> 'id';
  fields jsonb := store.fields_of(found_id);
begin
  if there is null then
    return custom.table_create(p_organization_id, p_spec, p_spec -> 'fields') || '{"created": true, "drift": []}';
  end if;
  perform store.table_in(p_organization_id, found_id);
  perform custom.field_declare(p_organization_id, found_id, spec) from jsonb_array_elements(p_spec -> 'fields') spec
  where store.find_field(fields, spec ->> 'key') is null;
  return jsonb_build_object('table_id', found_id, 'home_id', there -> 'document' -> 'home_id', 'created', false,
    'drift', (
    select coalesce(jsonb_agg(jsonb_build_object('key', spec -> 'key', 'declared', declared -> 'type',
      'found', field -> 'type')), '[]')
    from jsonb_array_elements(p_spec -> 'fields') spec, store.stored_field(spec) declared,
      store.find_field(fields, spec ->> 'key') field
    where declared -> 'type' <> field -> 'type'));
end $$;
