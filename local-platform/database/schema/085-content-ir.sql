-- The kinds of structured values, and the components that draw them.
create schema content_ir;
grant usage on schema content_ir to anon, authenticated, service_role;

-- Its kinds are everybody's. It has no members.
create function private.system_organization_id() returns uuid language sql immutable
  return 'c0de0000-0000-4000-8000-00000000ffff'::uuid;
insert into iam.organizations (id, name, slug) values (private.system_organization_id(), 'Orvek', 'orvek');

create table content_ir.kind_definition (
  id uuid primary key default gen_random_uuid(),
  organization_id uuid not null references iam.organizations,
  kind text not null check (kind <> ''),
  label text,
  data jsonb,
  sample_data jsonb,
  emitted_json_schema jsonb,
  variants jsonb,
  metadata jsonb not null default '{}',
  is_active boolean default true,
  is_contract_artifact boolean,
  visibility text not null default 'organization',
  published_to_web boolean not null default false,
  version integer not null default 1,
  created_by uuid default auth.uid(),
  created_at timestamptz not null default now(),
  updated_by uuid,
  updated_at timestamptz not null default now(),
  deleted_at timestamptz
);
create unique index kind_definition_global_slug_unique on content_ir.kind_definition (kind) where deleted_at is null;

create table content_ir.kind_edge (
  id uuid primary key default gen_random_uuid(),
  organization_id uuid not null references iam.organizations,
  parent_definition_id uuid not null references content_ir.kind_definition on delete cascade,
  child_definition_id uuid not null references content_ir.kind_definition,
  field_name text not null,
  position integer,
  created_by uuid default auth.uid(),
  created_at timestamptz not null default now(),
  deleted_at timestamptz
);

create table content_ir.kind_example (
  id uuid primary key default gen_random_uuid(),
  organization_id uuid not null references iam.organizations,
  kind_definition_id uuid not null references content_ir.kind_definition on delete cascade,
  is_canonical boolean not null default false,
  data jsonb,
  created_by uuid default auth.uid(),
  created_at timestamptz not null default now(),
  deleted_at timestamptz
);

create table content_ir.kind_component (
  id uuid primary key default gen_random_uuid(),
  organization_id uuid not null references iam.organizations,
  kind_definition_id uuid not null references content_ir.kind_definition on delete cascade,
  platform text not null default 'web',
  role text not null default 'output',
  component_key text not null,
  source text not null default 'compiled',
  is_active boolean not null default true,
  is_default boolean not null default false,
  sort_order integer not null default 0,
  config jsonb,
  component_source text,
  props_transform text,
  pinned_kind_version integer,
  version integer not null default 1,
  created_by uuid default auth.uid(),
  created_at timestamptz not null default now(),
  updated_by uuid,
  updated_at timestamptz not null default now(),
  deleted_at timestamptz
);

-- Views of a kind for one person, or for one organization's members.
create table content_ir.kind_component_layer (
  id uuid primary key default gen_random_uuid(),
  organization_id uuid not null references iam.organizations,
  kind text not null,
  platform text not null default 'web',
  role text not null default 'output',
  component_key text not null,
  source text not null default 'code',
  is_active boolean not null default true,
  config jsonb,
  component_source text,
  props_transform text,
  pinned_kind_version integer,
  audience_user_id uuid references auth.users on delete cascade,
  audience_organization_id uuid references iam.organizations,
  version integer not null default 1,
  created_by uuid default auth.uid(),
  created_at timestamptz not null default now(),
  updated_by uuid,
  updated_at timestamptz not null default now(),
  deleted_at timestamptz,
  check (num_nonnulls(audience_user_id, audience_organization_id) = 1)
);

do $$
declare
  name text;
begin
  foreach name in array array['kind_definition', 'kind_edge', 'kind_example', 'kind_component'] loop
    call private.open_to_members('content_ir.' || name, 'select, insert, update, delete');
    execute format('create policy everybody on content_ir.%I for select
      using (organization_id = private.system_organization_id())', name);
  end loop;
  foreach name in array array['kind_definition', 'kind_component', 'kind_component_layer'] loop
    execute format('create trigger stamp before update on content_ir.%I for each row
      execute function private.stamp_update()', name);
  end loop;
end $$;

alter table content_ir.kind_component_layer enable row level security;
create policy audience on content_ir.kind_component_layer for select
  using (audience_user_id = auth.uid() or audience_organization_id in (select iam.my_orgs()));
create policy own on content_ir.kind_component_layer using (created_by = auth.uid());
grant select, insert, update, delete on content_ir.kind_component_layer to authenticated;

-- What a visitor may know of a kind. The rest would tell whose it is.
grant select (id, kind, label, data, sample_data, emitted_json_schema, is_active, created_at, updated_at, deleted_at,
  visibility, published_to_web) on content_ir.kind_definition to anon;
grant select on content_ir.kind_edge, content_ir.kind_example, content_ir.kind_component to anon;
grant execute on function private.system_organization_id to anon;

call realtime.after_writes('content_ir.kind_definition', $$realtime.broadcast_entity_changes('kind_definition')$$);
call realtime.after_writes('content_ir.kind_component', $$realtime.broadcast_entity_changes('kind_component')$$);

-- The kinds of whose fields one holds this kind.
create function content_ir.kinds_using(p_kind text) returns table (kind text, label text) language sql stable
begin atomic
  select distinct parent.kind, parent.label
  from content_ir.kind_edge edge
    join content_ir.kind_definition parent on parent.id = edge.parent_definition_id and parent.deleted_at is null
    join content_ir.kind_definition child on child.id = edge.child_definition_id and child.deleted_at is null
  where edge.deleted_at is null and child.kind = p_kind;
end;
