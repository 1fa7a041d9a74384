-- Clients of an organization are no members of it, so no row rule lets them at the store. What a portal shows of a
-- table reaches them through `store.client_rows` alone: only rows that name them, and of those only the shown fields.

create table store.portals (
  id uuid primary key default gen_random_uuid(),
  organization_id uuid not null references iam.organizations,
  slug text not null unique,
  title text not null,
  style jsonb not null default '{}',
  access jsonb not null default '{}',
  -- Numbers, charts and lists on its page. Without any, the page lists the tables.
  items jsonb not null default '[]',
  forms jsonb not null default '[]',
  documents boolean not null default false,
  pay boolean not null default false,
  appointments boolean not null default false,
  -- What a client sees of the record that stands for them.
  client_row jsonb,
  created_at timestamptz not null default now()
);

create table store.portal_tables (
  portal_id uuid references store.portals on delete cascade,
  table_id uuid references store.records on delete cascade,
  sort integer not null default 0,
  -- The field that holds the client's record. Without one, every row is for every client.
  names_via text,
  visible_fields text[] not null,
  editable_fields text[] not null default '{}',
  comments boolean not null default false,
  stage jsonb,
  primary key (portal_id, table_id)
);

create table store.portal_clients (
  portal_id uuid references store.portals on delete cascade,
  user_id uuid references auth.users on delete cascade,
  record_id uuid not null references store.records on delete cascade,
  primary key (portal_id, user_id)
);
create index on store.portal_clients (user_id);

create table store.record_files (
  id uuid primary key default gen_random_uuid(),
  record_id uuid not null references store.records on delete cascade,
  field_key text not null,
  name text not null,
  mime text not null,
  created_at timestamptz not null default now()
);
create index on store.record_files (record_id);

create table store.comments (
  id uuid primary key default gen_random_uuid(),
  record_id uuid not null references store.records on delete cascade,
  body text not null,
  created_by uuid not null references auth.users on delete cascade,
  created_at timestamptz not null default now(),
  resolved_at timestamptz
);
create index on store.comments (record_id);

-- How rows of a table are paid for.
create table store.payment_asks (
  table_id uuid primary key references store.records on delete cascade,
  amount_mode text not null check (amount_mode in ('fixed', 'field', 'service')),
  amount_cents integer,
  amount_field text,
  currency text not null default 'USD',
  description text,
  enabled boolean not null default true,
  word_field text,
  settled_words text[] not null default '{}',
  free_words text[] not null default '{}'
);

create table store.payments (
  id uuid primary key default gen_random_uuid(),
  record_id uuid not null references store.records on delete cascade,
  status text not null,
  created_at timestamptz not null default now()
);
create index on store.payments (record_id);

-- Neither paid, nor settled in another way, nor free of charge.
create function store.is_owed(p_ask store.payment_asks, p_record_id uuid, p_data jsonb)
returns boolean language sql stable
return not exists (select from store.payments where record_id = p_record_id and status = 'paid')
  and not exists (select from unnest(p_ask.settled_words || p_ask.free_words) word
    where lower(trim(word)) = lower(trim(p_data ->> p_ask.word_field)));

-- What the caller is shown of each table, by each of their portals. Their own record is a table with one row.
create function store.client_tables(p_portal_id uuid default null)
returns table (organization_id uuid, portal_id uuid, table_id uuid, client_id uuid, only_id uuid, names_via text,
  visible_fields text[], comments boolean, stage jsonb) language sql stable security definer
begin atomic
  select p.organization_id, p.id, t.table_id, c.record_id, null::uuid, t.names_via, t.visible_fields, t.comments,
    t.stage
  from store.portal_clients c join store.portals p on p.id = c.portal_id
    join store.portal_tables t on t.portal_id = p.id
  where c.user_id = auth.uid() and p.id = coalesce(p_portal_id, p.id)
  union all
  select p.organization_id, p.id, own.table_id, c.record_id, c.record_id, null,
    array(select jsonb_array_elements_text(p.client_row -> 'visible_fields')), false, null
  from store.portal_clients c join store.portals p on p.id = c.portal_id join store.records own on own.id = c.record_id
  where c.user_id = auth.uid() and p.id = coalesce(p_portal_id, p.id) and p.client_row is not null;
end;

-- Whether the caller reaches this organization's records as a client alone.
create function store.is_only_client(p_organization_id uuid) returns boolean language sql stable security definer
return not exists (select from iam.my_orgs() mine where mine = p_organization_id)
  and exists (select from store.client_tables() where organization_id = p_organization_id);

-- Whether a relation's value names this record, by its id or as a link.
create function store.names_record(p_value jsonb, p_id uuid) returns boolean language sql immutable
return store.items(p_value) @> jsonb_build_array(p_id)
  or store.items(p_value) @> jsonb_build_array(jsonb_build_object('id', p_id));

-- Fields that are shown but hold something sensitive are named in `hidden`, and so is the one that names the client.
create function store.client_rows(
  p_organization_id uuid, p_table_id uuid, p_ids uuid[] default null, p_portal_id uuid default null
) returns setof store.seen language sql stable security definer
begin atomic
  with fields as (
    select field ->> 'key' as key, field ->> 'sensitivity' in ('confidential', 'restricted') as is_sensitive
    from jsonb_array_elements(store.fields_of(p_table_id)) field
  ), hers as (
    select r.id, array_agg(distinct key) filter (where key is not null) as keys,
      array_agg(distinct shown.names_via) filter (where shown.names_via is not null) as naming
    from store.client_tables(p_portal_id) shown
      join store.records r on r.table_id = shown.table_id and r.id = coalesce(shown.only_id, r.id)
      left join unnest(shown.visible_fields) key on true
    where shown.organization_id = p_organization_id and shown.table_id = p_table_id and r.deleted_at is null
      and (p_ids is null or r.id = any (p_ids))
      and (shown.names_via is null or store.names_record(r.data -> shown.names_via, shown.client_id))
    group by r.id
  )
  select r.id, r.organization_id,
    jsonb_build_object('_created_at', r.created_at) || coalesce((
      select jsonb_object_agg(held.key, held.value) from jsonb_each(r.data) held join fields on fields.key = held.key
      where held.key = any (hers.keys) and fields.is_sensitive is not true), '{}'),
    coalesce((
      select jsonb_object_agg(key, '{"reason": "portal"}'::jsonb) from fields
      where (is_sensitive and key = any (hers.keys)) or (key = any (hers.naming) and not key = any (hers.keys))), '{}'),
    false, 'client', r.version, r.place, r.created_by, r.created_at, r.updated_at, r.deleted_at, r.deleted_by
  from hers join store.records r on r.id = hers.id
  order by r.place;
end;

-- The same for rows of whatever tables.
create function store.client_rows_by_ids(p_organization_id uuid, p_ids uuid[], p_portal_id uuid default null)
returns setof store.seen language sql stable security definer
begin atomic
  select seen.* from (select distinct table_id from store.client_tables(p_portal_id)) shown,
    store.client_rows(p_organization_id, shown.table_id, p_ids, p_portal_id) seen;
end;

-- The files on the caller's rows that lie in fields which they are shown.
create function store.client_files(p_organization_id uuid, p_portal_id uuid default null)
returns setof store.record_files language sql stable security definer
begin atomic
  select distinct f.* from store.client_tables(p_portal_id) shown,
    store.client_rows(p_organization_id, shown.table_id, null, shown.portal_id) seen
    join store.record_files f on f.record_id = seen.id
  where shown.organization_id = p_organization_id and f.field_key = any (shown.visible_fields);
end;

create function store.client_fields(p_table_id uuid) returns jsonb language sql stable security definer
return (
  select coalesce(jsonb_agg(field), '[]') from jsonb_array_elements(store.fields_of(p_table_id)) field
  where field ->> 'key' in (select unnest(visible_fields) from store.client_tables() where table_id = p_table_id));

-- A client who asks for a table that none of their portals shows gets the answer of a stranger.
create function store.require_client_table(p_table_id uuid) returns void language plpgsql stable as $$
begin
  if not exists (select from store.client_tables() where table_id = p_table_id) then
    raise 'None of your portals shows this table.' using errcode = '42501';
  end if;
end $$;
