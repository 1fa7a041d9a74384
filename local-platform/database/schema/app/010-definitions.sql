-- Applets: the tools that organizations make for themselves.
create schema app;
grant usage on schema app to anon, authenticated, service_role;

-- Visitors read all columns but the last two.
create table app.definition (
  id uuid primary key default gen_random_uuid(),
  organization_id uuid not null references iam.organizations,
  project_id uuid,
  task_id uuid,
  slug text,
  name text not null,
  tagline text,
  description text,
  category text,
  tags text[],
  component_language text,
  layout_config jsonb,
  styling_config jsonb,
  app_kind text,
  shared_context_policies jsonb,
  preview_image_url text,
  favicon_url text,
  status text not null default 'draft' check (status in ('draft', 'published', 'archived')),
  is_featured boolean,
  is_verified boolean,
  rate_limit_per_ip integer,
  rate_limit_window_hours integer,
  rate_limit_authenticated integer,
  version integer not null default 1,
  pinned_version integer,
  total_executions integer,
  total_tokens_used bigint,
  total_cost numeric,
  unique_users_count integer,
  success_rate numeric,
  avg_execution_time_ms integer,
  last_execution_at timestamptz,
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  published_at timestamptz,
  search_tsv tsvector generated always as
    (to_tsvector('simple', name || ' ' || coalesce(tagline, '') || ' ' || coalesce(description, ''))) stored,
  visibility text not null default 'organization',
  deleted_at timestamptz,
  published_to_web boolean not null default false,
  -- The text of each file, by its path.
  files jsonb not null default '{}',
  entry text,
  pages jsonb not null default '[]',
  mandates jsonb not null default '[]',
  sources jsonb not null default '[]',
  parent_applet_id uuid references app.definition,
  scope jsonb,
  created_by uuid default auth.uid(),
  updated_by uuid
);
create unique index definition_slug_unique on app.definition (slug) where deleted_at is null;

call private.open_to_members('app.definition', 'select, insert, update, delete');
create policy visitors on app.definition for select
  using (published_to_web and status = 'published' and deleted_at is null);

do $$
begin
  execute format('grant select (%s) on app.definition to anon', (
    select string_agg(quote_ident(attname), ', ') from pg_attribute
    where attrelid = 'app.definition'::regclass and attnum > 0 and attname not in ('created_by', 'updated_by')));
end $$;

-- The version tells one state of what runs from the next, so it stays when only the sources change. No two writes have
-- one time: by it, a page knows that nobody wrote in between.
create function private.stamp_applet() returns trigger language plpgsql as $$
begin
  if (new.files, new.entry, new.pages, new.layout_config, new.scope)
    is distinct from (old.files, old.entry, old.pages, old.layout_config, old.scope) then
    new.version := old.version + 1;
  end if;
  new.updated_at := greatest(clock_timestamp(), old.updated_at + interval '1 microsecond');
  new.updated_by := auth.uid();
  return new;
end $$;
create trigger stamp before update on app.definition for each row execute function private.stamp_applet();
call realtime.after_writes('app.definition', $$realtime.broadcast_entity_changes('applet')$$);

-- The applet if the caller may open it, else a row of nulls.
create function private.open_applet(p_applet_id uuid) returns app.definition language sql stable security definer
return (
  select applet from app.definition applet
  where id = p_applet_id and deleted_at is null
    and (organization_id in (select iam.my_orgs()) or (published_to_web and status = 'published')));
grant execute on function private.open_applet to anon;

-- A kind of value, and what draws it, as the applet's own organization has them.
create function app.applet_kind(p_applet_id uuid, p_kind text, p_platform text) returns jsonb
language sql stable security definer
return (
  select jsonb_build_object(
    'definition', (
      select jsonb_object_agg(key, value) from jsonb_each(to_jsonb(known))
      where key in ('id', 'kind', 'label', 'data', 'sample_data', 'emitted_json_schema', 'variants', 'version')),
    'component', (
      select to_jsonb(component) from content_ir.kind_component component
      where kind_definition_id = known.id and platform = p_platform and role = 'output' and is_active
        and deleted_at is null
      order by is_default desc, sort_order limit 1))
  from private.open_applet(p_applet_id) applet join content_ir.kind_definition known
    on known.organization_id in (applet.organization_id, private.system_organization_id())
  where known.kind = p_kind and known.deleted_at is null);
grant execute on function app.applet_kind to anon;
