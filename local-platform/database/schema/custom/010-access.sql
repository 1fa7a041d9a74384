-- What a person is shown of the store. Every door reads records through `store.rows_of`, so no filter, order or
-- total can give away what is withheld.
--
-- Owners and admins see everything. Other members see only their own records of a table whose `members_reach` is
-- "own", and no values of a field whose `sensitivity` is "confidential" or "restricted".

-- The order in which records were written. Those of one transaction share their `created_at`.
alter table store.records add column place bigint generated always as identity;

-- A locked record's document is empty. `hidden` holds a note for each withheld field.
create type store.seen as (
  id uuid, organization_id uuid, document jsonb, hidden jsonb, locked boolean, level text, version integer,
  place bigint, created_by uuid, created_at timestamptz, updated_at timestamptz, deleted_at timestamptz,
  deleted_by uuid);

create function store.level_in(p_organization_id uuid) returns text language plpgsql stable as $$
begin
  perform private.require_member(p_organization_id);
  return (
    select case when role in ('owner', 'admin') then 'admin' else 'editor' end from iam.organization_member
    where organization_id = p_organization_id and user_id = auth.uid());
end $$;

create function store.is_kernel(p_table_id uuid) returns boolean language sql immutable
  return p_table_id in (store.table_kernel_id(), store.field_kernel_id());

-- The stored record, for the doors' own use. Without an organization, in any of the caller's; with `p_table_id`,
-- only one of that table.
create function store.record_in(
  p_organization_id uuid, p_id uuid, p_table_id uuid default null, p_even_archived boolean default false
)
returns store.records language plpgsql stable as $$
declare
  stored store.records;
begin
  if p_organization_id is not null then
    perform private.require_member(p_organization_id);
  end if;
  select * into stored from store.records
  where id = p_id and organization_id = coalesce(p_organization_id, organization_id)
    and table_id = coalesce(p_table_id, table_id);
  if not found then
    perform private.refuse_missing_record(p_id);
  elsif stored.deleted_at is not null and not p_even_archived then
    perform private.refuse_archived_record(p_id);
  end if;
  return stored;
end $$;

create function store.table_in(p_organization_id uuid, p_table_id uuid, p_even_archived boolean default false)
returns store.records language sql stable
  return store.record_in(p_organization_id, p_table_id, store.table_kernel_id(), p_even_archived);

create function store.field_in(p_organization_id uuid, p_field_id uuid) returns jsonb language sql stable
  return (select data || jsonb_build_object('id', id)
    from store.record_in(p_organization_id, p_field_id, store.field_kernel_id()));

-- A table's fields as a list of their documents, each with its `id`.
create function store.fields_of(p_table_id uuid) returns jsonb language sql stable
return (
  select coalesce(jsonb_agg(data || jsonb_build_object('id', id) order by data -> 'sort', place), '[]')
  from store.records
  where table_id = store.field_kernel_id() and data ->> 'entity_definition_id' = p_table_id::text
    and deleted_at is null);

-- The archived fields whose keys no live field has taken. Their values are still in the records.
create function store.retired_fields_of(p_table_id uuid) returns jsonb language sql stable
return (
  select coalesce(jsonb_agg(data), '[]') from store.records
  where table_id = store.field_kernel_id() and data ->> 'entity_definition_id' = p_table_id::text
    and deleted_at is not null
    and not store.fields_of(p_table_id) @> jsonb_build_array(jsonb_build_object('key', data -> 'key')));

create function store.withheld_fields(p_organization_id uuid, p_table_id uuid) returns jsonb language sql stable
return (
  select coalesce(jsonb_object_agg(field ->> 'key', '{"reason": "sensitive", "needs": "admin"}'::jsonb), '{}')
  from jsonb_array_elements(store.fields_of(p_table_id) || store.retired_fields_of(p_table_id)) field
  where field ->> 'sensitivity' in ('confidential', 'restricted') and store.level_in(p_organization_id) <> 'admin');

create function store.without_keys(p_document jsonb, p_keyed jsonb) returns jsonb language sql immutable
  return p_document - array(select jsonb_object_keys(p_keyed));

-- A table's live records, or its archived ones, or with a null `p_archived` both. With `p_at`, as they were then.
create function store.rows_of(
  p_organization_id uuid, p_table_id uuid, p_ids uuid[] default null, p_archived boolean default false,
  p_at timestamptz default null
) returns setof store.seen language plpgsql stable as $$
declare
  my_level text := store.level_in(p_organization_id);
  withheld jsonb := store.withheld_fields(p_organization_id, p_table_id);
  withheld_keys text[] := array(select jsonb_object_keys(withheld));
  me uuid := auth.uid();
  reach text;
begin
  if not store.is_kernel(p_table_id) then
    reach := (store.table_in(p_organization_id, p_table_id, p_archived is not false)).data ->> 'members_reach';
  end if;
  return query
    select r.id, r.organization_id,
      case when access.locked then '{}'
        when p_at < r.updated_at then (
          select v.data from store.revisions v where v.record_id = r.id and v.written_at <= p_at
          order by v.version desc limit 1)
        else r.data end - withheld_keys,
      withheld, access.locked, my_level, r.version, r.place, r.created_by, r.created_at, r.updated_at, r.deleted_at,
        r.deleted_by
    from store.records r,
      lateral (select reach is not distinct from 'own' and my_level <> 'admin'
        and r.created_by is distinct from me as locked) access
    where r.organization_id = p_organization_id and r.table_id = p_table_id and (p_ids is null or r.id = any (p_ids))
      and r.created_at <= coalesce(p_at, 'infinity')
      and coalesce(p_archived = coalesce(r.deleted_at <= coalesce(p_at, 'infinity'), false), true)
    order by r.place;
end $$;

-- The readable ones of these records, of whatever tables, archived ones too.
create function store.rows_by_ids(p_organization_id uuid, p_ids uuid[]) returns setof store.seen language sql stable
begin atomic
  select private.require_member(p_organization_id);
  select seen.*
  from (select distinct table_id from store.records
    where organization_id = p_organization_id and id = any (p_ids)) tables,
    store.rows_of(p_organization_id, tables.table_id, p_ids, null) seen
  where not seen.locked;
end;

-- One record, or the refusal that says why not.
create function store.seen_record(p_organization_id uuid, p_id uuid, p_even_archived boolean default false)
returns store.seen language plpgsql stable as $$
declare
  stored store.records := store.record_in(p_organization_id, p_id, null, p_even_archived);
  seen store.seen := store.rows_by_ids(stored.organization_id, array[p_id]);
begin
  if seen.id is null then
    raise 'This record is somebody else''s, and its table shows members only their own.' using errcode = '42501';
  end if;
  return seen;
end $$;

-- Whoever could reshape, copy or move a table could also uncover what it withholds.
create function store.require_whole_table(p_table store.records) returns void language plpgsql stable as $$
begin
  if store.level_in(p_table.organization_id) <> 'admin'
    and (p_table.data ->> 'members_reach' = 'own'
      or store.withheld_fields(p_table.organization_id, p_table.id) <> '{}') then
    raise 'Part of this table is withheld from you, so only an admin can change the table itself.'
      using errcode = '42501';
  end if;
end $$;

create function store.document_json(p_seen store.seen) returns jsonb language sql immutable
  return case p_seen.hidden when '{}' then p_seen.document
    else p_seen.document || jsonb_build_object('_hidden', p_seen.hidden) end;

create function store.row_json(p_seen store.seen) returns jsonb language sql stable
return case when p_seen.locked then jsonb_build_object('id', p_seen.id, 'locked', true)
  else jsonb_build_object('id', p_seen.id, 'document', store.document_json(p_seen), 'level', p_seen.level,
    'version', p_seen.version, 'organization_id', p_seen.organization_id) end;

-- A value as a list: none for null, and itself where it is one.
create function store.items(p_value jsonb) returns jsonb language sql immutable
return case coalesce(jsonb_typeof(p_value), 'null') when 'null' then '[]' when 'array' then p_value
  else jsonb_build_array(p_value) end;

create function store.title_key(p_table store.records) returns text language sql immutable
  return coalesce(p_table.data ->> 'title_field', 'name');

-- Words as they are compared: trimmed, in lower case, with single blanks.
create function store.plain_words(p_words text) returns text language sql immutable
  return lower(trim(regexp_replace(p_words, '\s+', ' ', 'g')));

create function store.choices_table_of(p_field jsonb) returns uuid language sql immutable
  return coalesce(p_field ->> 'options_table_id', p_field -> 'config' ->> 'options_table_id')::uuid;

-- The live choice of a list that has this id or these words.
create function store.choice_of(p_list_id uuid, p_words text) returns uuid language sql stable
return (
  select id from store.records
  where table_id = p_list_id and deleted_at is null
    and (id::text = p_words or store.plain_words(data ->> 'name') = store.plain_words(p_words))
  order by place limit 1);

-- Saved filters of a table. A view also has an order and a layout; a rule only names its members.
create table store.views (
  id uuid primary key default gen_random_uuid(),
  organization_id uuid not null references iam.organizations,
  table_id uuid not null references store.records on delete cascade,
  kind text not null default 'view' check (kind in ('view', 'rule')),
  name text not null,
  filters jsonb not null default '{}',
  sort jsonb not null default '[]',
  layout jsonb
);
call private.open_to_members('store.views', 'select, insert, update');
