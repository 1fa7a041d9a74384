-- What a field takes. The words of these refusals are those that pages predict before they send a value.

create function store.refuse_value(p_field jsonb, p_problem text, p_code text default '23514')
returns void language plpgsql as $$
begin
  raise '% %', coalesce(nullif(p_field ->> 'label', ''), p_field ->> 'key'), p_problem
    using errcode = p_code, detail = jsonb_build_object('field_key', p_field -> 'key');
end $$;

create function store.kind_words(p_value jsonb) returns text language sql immutable
return '{"string": "text", "number": "number", "boolean": "yes or no", "array": "list",
  "object": "set of named values", "null": "blank"}'::jsonb
  ->> jsonb_typeof(p_value);

create function store.holds_any_json(p_field jsonb) returns boolean language sql immutable
  return coalesce(p_field ->> 'format' in ('json', 'address'), false);

create function store.type_problem(p_field jsonb, p_item jsonb) returns text language sql stable
return (
  select case p_field ->> 'type'
    when 'text' then case when kind <> 'string' and not store.holds_any_json(p_field) then 'takes words' || given end
    when 'boolean' then case when kind <> 'boolean' then 'takes a yes or a no' || given end
    when 'list' then case when kind <> 'string' then 'takes one of its choices' || given end
    when 'range' then case
      when store.time_kind(p_field) is null then case when kind <> 'number' then 'takes a number' || given end
      -- The database would also read words such as "tomorrow", which no page can.
      when words !~ '^\d{4}-\d\d-\d\d' or not pg_input_is_valid(words, 'timestamptz')
        then format('takes a date, and %s is not one', words) end
    when 'relation' then case
      when p_field -> 'config' ? 'allowed_types' then case
        when (p_field -> 'config' -> 'allowed_types' ? (p_item ->> 'token')
          and pg_input_is_valid(p_item ->> 'id', 'uuid')) is not true
        then 'cannot point at that' end
      when kind <> 'string' then 'points at a record' || given
      when not pg_input_is_valid(words, 'uuid') then 'points at something that is not there' end
    when 'formula' then 'is worked out by the system, so it cannot be typed in' end
  from (select jsonb_typeof(p_item) as kind, p_item #>> '{}' as words,
    ', and it was given a ' || store.kind_words(p_item) as given) item);

create function store.rule_problem(p_rule jsonb, p_item jsonb) returns text language sql stable
return (
  select case jsonb_typeof(p_item) || ' ' || (p_rule ->> 'kind')
    when 'number min' then case when p_item::numeric < bound::numeric then 'has to be at least ' || bound end
    when 'number max' then case when p_item::numeric > bound::numeric then 'cannot be more than ' || bound end
    when 'string length' then case
      when length(words) > bound::numeric then format('is longer than %s characters', bound)
      when words <> '' and length(words) < (p_rule ->> 'min')::numeric
        then format('has to be at least %s characters long', p_rule ->> 'min') end
    when 'string pattern' then case when words !~ bound then 'is not written the way this field expects' end end
  from (select p_rule ->> 'value' as bound, p_item #>> '{}' as words) item);

-- One value as it is stored: a choice given by its words becomes its id.
create function store.checked_item(p_organization_id uuid, p_field jsonb, p_item jsonb)
returns jsonb language plpgsql as $$
declare
  problem text := coalesce(store.type_problem(p_field, p_item),
    (select min(store.rule_problem(rule, p_item)) from jsonb_array_elements(store.items(p_field -> 'rules')) rule));
  choice uuid;
begin
  if problem is not null then
    perform store.refuse_value(p_field, problem);
  elsif p_field ->> 'type' = 'list' then
    choice := store.choice_of(store.choices_table_of(p_field), p_item #>> '{}');
    if choice is null and p_field -> 'config' -> 'allow_other' is distinct from 'true' then
      perform store.refuse_value(p_field, format('has no choice "%s"', p_item #>> '{}'));
    end if;
  elsif p_field ->> 'type' = 'relation' and jsonb_typeof(p_item) = 'string' then
    select id into choice from store.records where id = (p_item #>> '{}')::uuid and organization_id = p_organization_id
      and table_id = coalesce((p_field ->> 'relation_target')::uuid, table_id);
    if not found then
      perform store.refuse_value(p_field, 'points at something that is not there', '23503');
    end if;
  end if;
  return coalesce(to_jsonb(choice), p_item);
end $$;

create function store.checked_value(p_organization_id uuid, p_field jsonb, p_value jsonb)
returns jsonb language plpgsql as $$
begin
  if p_field -> 'multi' is distinct from 'true' then
    if jsonb_typeof(p_value) = 'array' and not store.holds_any_json(p_field) then
      perform store.refuse_value(p_field, 'holds one value, and it was given a list');
    end if;
    return store.checked_item(p_organization_id, p_field, p_value);
  elsif jsonb_typeof(p_value) <> 'array' then
    perform store.refuse_value(p_field, 'holds many values, so it takes a list');
  elsif jsonb_array_length(p_value) > (p_field ->> 'relation_max')::integer then
    perform store.refuse_value(p_field,
      format('points at %s things, and it can point at %s at most', jsonb_array_length(p_value),
        p_field ->> 'relation_max'));
  end if;
  return (select coalesce(jsonb_agg(store.checked_item(p_organization_id, p_field, item)), '[]')
    from jsonb_array_elements(p_value) item);
end $$;

-- A document with the patch laid over it; null empties a field. Members that begin with `_`, such as the op id, are
-- no values. Without `p_record_id` it is a new record, which must have every required value.
create function store.patched(
  p_organization_id uuid, p_table_id uuid, p_record_id uuid, p_document jsonb, p_patch jsonb
)
returns jsonb language plpgsql as $$
declare
  fields jsonb := store.fields_of(p_table_id);
  withheld jsonb := store.withheld_fields(p_organization_id, p_table_id);
  document jsonb := p_document;
  given record;
  field jsonb;
begin
  if jsonb_typeof(p_patch) is distinct from 'object' then
    raise 'A record is written as values by field key.' using errcode = '22023';
  end if;
  for given in select * from jsonb_each(p_patch) where not starts_with(key, '_') loop
    field := store.known_field(fields, given.key);
    if withheld ? (field ->> 'key') or field -> 'stamp' = 'true' then
      perform store.refuse_value(field, 'is not yours to change', '42501');
    end if;
    document := case given.value when 'null' then document - (field ->> 'key')
      else document || jsonb_build_object(field ->> 'key',
        store.checked_value(p_organization_id, field, given.value)) end;
  end loop;

  for field in
    select one from jsonb_array_elements(fields) one
    where p_record_id is null or p_patch ?| array[one ->> 'key', one ->> 'id']
  loop
    if field -> 'required' = 'true' and store.items(document -> (field ->> 'key')) = '[]' then
      perform store.refuse_value(field, 'is required');
    elsif field -> 'rules' @> '[{"kind": "unique"}]' and exists (
      select from store.records where table_id = p_table_id and deleted_at is null and id is distinct from p_record_id
        and data -> (field ->> 'key') = document -> (field ->> 'key')
    ) then
      perform store.refuse_value(field, 'has to be unique, and another record has this value', '23505');
    end if;
  end loop;
  return document;
end $$;
