create table iam.organizations (
  id uuid primary key default gen_random_uuid(),
  name text not null,
  slug text not null unique,
  abbreviation text,
  logo_url text,
  color text,
  settings jsonb not null default '{}',
  created_by uuid references auth.users,
  created_at timestamptz not null default now(),
  archived_at timestamptz
);

create table iam.memberships (
  id uuid primary key default gen_random_uuid(),
  organization_id uuid not null references iam.organizations,
  user_id uuid not null references auth.users on delete cascade,
  container_type text not null default 'organization',
  container_id uuid not null,
  role text not null default 'member',
  status text not null default 'active',
  version integer not null default 1,
  created_by uuid,
  created_at timestamptz not null default now(),
  deleted_at timestamptz,
  unique (user_id, container_type, container_id)
);

create table iam.organization_choices (
  user_id uuid primary key references auth.users on delete cascade,
  last_active_organization_id uuid references iam.organizations,
  startup_organization_id uuid references iam.organizations
);

create view iam.organization_member with (security_invoker) as
  select id, organization_id, user_id, role, created_at from iam.memberships
  where container_type = 'organization' and status = 'active' and deleted_at is null;

-- Every row rule asks this. It runs as its owner, since the rule of the memberships asks it too.
create function iam.my_orgs() returns setof uuid language sql stable security definer
begin atomic
  select organization_id from iam.organization_member where user_id = auth.uid() order by organization_id;
end;
grant execute on function iam.my_orgs to anon;

alter table iam.organizations enable row level security;
alter table iam.memberships enable row level security;
alter table iam.organization_choices enable row level security;
create policy members on iam.organizations for select using (id in (select iam.my_orgs()));
create policy members on iam.memberships for select
  using (user_id = auth.uid() or organization_id in (select iam.my_orgs()));
create policy own on iam.organization_choices using (user_id = auth.uid());
grant select on iam.organizations, iam.memberships, iam.organization_member, iam.organization_choices to authenticated;

create function private.require_member(p_organization_id uuid) returns void language plpgsql stable as $$
begin
  if not exists (select from iam.my_orgs() mine where mine = p_organization_id) then
    raise 'You are not a member of this organization.' using errcode = '42501';
  end if;
end $$;

create function public.mbr_for_user(p_container_type text)
returns table (id uuid, container_id uuid, status text, role text, created_at timestamptz) language sql stable
begin atomic
  select m.id, m.container_id, m.status, m.role, m.created_at from iam.memberships m
  where m.user_id = auth.uid() and m.container_type = p_container_type and m.deleted_at is null;
end;

create function iam.my_organization_choices() returns jsonb language sql stable
return (
  select jsonb_build_object(
    'last_active_organization_id', choices.last_active_organization_id,
    'startup_organization_id', choices.startup_organization_id,
    'first_organization_id', (
      select o.id from iam.organization_member m join iam.organizations o on o.id = m.organization_id
      where m.user_id = auth.uid() and o.archived_at is null order by m.created_at, o.id limit 1))
  from (select auth.uid() as user_id) me left join iam.organization_choices choices using (user_id)
);

create function iam.set_last_active_organization(p_organization_id uuid) returns void language sql security definer
begin atomic
  select private.require_member(p_organization_id);
  insert into iam.organization_choices (user_id, last_active_organization_id) values (auth.uid(), p_organization_id)
  on conflict (user_id) do update set last_active_organization_id = p_organization_id;
end;

-- Null takes the choice back.
create function iam.set_startup_organization(p_organization_id uuid) returns void language sql security definer
begin atomic
  select private.require_member(p_organization_id) where p_organization_id is not null;
  insert into iam.organization_choices (user_id, startup_organization_id) values (auth.uid(), p_organization_id)
  on conflict (user_id) do update set startup_organization_id = p_organization_id;
end;
