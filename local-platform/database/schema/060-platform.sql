-- The tables that the entity functions may reach, by token.
create table platform.entity_types (
  token text primary key,
  label text not null,
  schema_name text not null,
  table_name text not null,
  title_column text not null,
  is_active boolean not null default true
);
grant select on platform.entity_types to authenticated;

create table platform.associations (
  id uuid primary key default gen_random_uuid(),
  organization_id uuid not null references iam.organizations,
  source_type text not null,
  source_id uuid not null,
  target_type text not null,
  target_id uuid not null,
  role text,
  label text,
  metadata jsonb not null default '{}',
  created_by uuid default auth.uid(),
  created_at timestamptz not null default now(),
  deleted_at timestamptz
);
call private.open_to_members('platform.associations', 'select');

-- Where in a record a link or a highlight sits. A highlight is its maker's own.
create table platform.association_anchors (
  association_id uuid primary key references platform.associations on delete cascade,
  kind text not null default 'text',
  payload jsonb not null,
  created_by uuid default auth.uid()
);
alter table platform.association_anchors enable row level security;
create policy readers on platform.association_anchors using (created_by = auth.uid()
  or association_id in (select id from platform.associations where role is distinct from 'annotates'));
grant select on platform.association_anchors to authenticated;

-- The private notes of people. An association with the role "annotates" says what a note is about.
create table platform.note_documents (
  id uuid primary key default gen_random_uuid(),
  body text not null default '',
  created_by uuid not null default auth.uid() references auth.users on delete cascade,
  created_at timestamptz not null default now(),
  deleted_at timestamptz
);
alter table platform.note_documents enable row level security;
create policy own on platform.note_documents using (created_by = auth.uid());
grant select on platform.note_documents to authenticated;

create table platform.orvek_action_ledger (
  key text primary key,
  organization_id uuid not null references iam.organizations,
  conversation_id uuid,
  kind text,
  type text,
  message text,
  receipt jsonb,
  created_at timestamptz not null default now()
);
call private.open_to_members('platform.orvek_action_ledger', 'select, insert');

create table private.marks (
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  entity_type text not null,
  entity_id uuid not null,
  is_favorite boolean not null,
  primary key (user_id, entity_type, entity_id)
);
alter table private.marks enable row level security;
create policy own on private.marks using (user_id = auth.uid());
grant select, insert, update on private.marks to authenticated;

create function platform.my_marks(p_kind text default null, p_entity_type text default null)
returns table (entity_type text, entity_id uuid, is_favorite boolean) language sql stable
begin atomic
  select m.entity_type, m.entity_id, m.is_favorite from private.marks m
  where (p_kind is null or (p_kind = 'favorite' and m.is_favorite))
    and (p_entity_type is null or m.entity_type = p_entity_type);
end;

create function platform.set_favorite(p_entity_type text, p_entity_id uuid, p_is_favorite boolean)
returns void language sql
begin atomic
  insert into private.marks (entity_type, entity_id, is_favorite) values (p_entity_type, p_entity_id, p_is_favorite)
  on conflict (user_id, entity_type, entity_id) do update set is_favorite = p_is_favorite;
end;

-- A row without an organization holds for all that have none of their own.
create table private.knobs (
  feature text not null,
  key text not null,
  organization_id uuid references iam.organizations,
  value jsonb not null,
  unique nulls not distinct (feature, key, organization_id)
);
alter table private.knobs enable row level security;
create policy members on private.knobs using (organization_id is null or organization_id in (select iam.my_orgs()));
grant select on private.knobs to authenticated;
insert into private.knobs values ('entity_data', 'realtime_max_org_topics', null, '20');

create function platform.knob_resolve(p_feature text, p_key text, p_organization_id uuid default null)
returns jsonb language sql stable
return (
  select value from private.knobs
  where feature = p_feature and key = p_key and (organization_id is null or organization_id = p_organization_id)
  order by organization_id nulls last limit 1
);
