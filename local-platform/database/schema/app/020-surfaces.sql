-- Surfaces: the places of the user interface that have actions. Each applet has one.
create schema ui;
grant usage on schema ui to anon, authenticated, service_role;

create table ui.ui_surface (
  name text primary key,
  -- Its actions are inherited.
  parent_surface_name text references ui.ui_surface,
  id uuid not null unique default gen_random_uuid(),
  organization_id uuid not null references iam.organizations,
  published_to_web boolean not null default false,
  created_by uuid default auth.uid(),
  created_at timestamptz not null default now(),
  deleted_at timestamptz
);

create table ui.ui_surface_action (
  id uuid primary key default gen_random_uuid(),
  surface_name text not null references ui.ui_surface,
  surface_id uuid references ui.ui_surface (id),
  organization_id uuid not null references iam.organizations,
  name text not null,
  label text,
  description text,
  category text not null default 'applet',
  input jsonb,
  output jsonb,
  runs text not null check (runs in ('server', 'mandate', 'navigate', 'page', 'client')),
  target text,
  triggered_by text[] not null default '{person}',
  policy text,
  updates_value text,
  item_type text,
  sort_order integer not null default 0,
  declared_by text,
  code_ref text,
  created_by uuid default auth.uid(),
  created_at timestamptz not null default now(),
  deleted_at timestamptz
);
create unique index surface_action_name_unique on ui.ui_surface_action (surface_name, name) where deleted_at is null;

do $$
declare
  name text;
begin
  foreach name in array array['ui_surface', 'ui_surface_action'] loop
    call private.open_to_members('ui.' || name, 'select, insert, update, delete');
    execute format('create policy everybody on ui.%I for select
      using (organization_id = private.system_organization_id())', name);
  end loop;
end $$;
create policy published on ui.ui_surface for select using (published_to_web and deleted_at is null);
create policy published on ui.ui_surface_action for select using (deleted_at is null and exists (
  select from ui.ui_surface surface where surface.name = surface_name and surface.published_to_web));

-- Under every applet's own surface. The page itself writes the row.
insert into ui.ui_surface (name, organization_id) values ('applets/applet', private.system_organization_id());
insert into ui.ui_surface_action (surface_name, organization_id, name, label, description, runs, triggered_by, input)
values ('applets/applet', private.system_organization_id(), 'write_row', 'Save a row',
  'Adds a row to one of the applet''s sources, or changes one.', 'page', '{person, agent, applet}', '{
    "type": "object", "required": ["source", "values"], "properties": {
      "source": {"type": "string"}, "values": {"type": "object"}, "id": {"type": "string"},
      "baseVersion": {"type": "integer"}}}');

create function ui.save_applet_surface(p_applet_id uuid) returns text language sql
begin atomic
  insert into ui.ui_surface (name, parent_surface_name, organization_id, published_to_web, deleted_at)
  select 'applets/' || id, 'applets/applet', organization_id, published_to_web, deleted_at
  from app.definition where id = p_applet_id
  on conflict (name) do update set organization_id = excluded.organization_id,
    published_to_web = excluded.published_to_web, deleted_at = excluded.deleted_at
  returning name;
end;

create function private.save_surface_of_applet() returns trigger language plpgsql as $$
begin
  perform ui.save_applet_surface(new.id);
  return null;
end $$;
create trigger surface after insert or update of organization_id, published_to_web, deleted_at on app.definition
  for each row execute function private.save_surface_of_applet();
