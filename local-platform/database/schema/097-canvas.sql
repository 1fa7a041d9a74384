-- The artifacts that people have saved in their canvas. Each version is a row, which names the version before it.
create schema canvas;
grant usage on schema canvas to anon, authenticated, service_role;

create table canvas.canvas_items (
  id uuid primary key default gen_random_uuid(),
  organization_id uuid not null references iam.organizations,
  user_id uuid default auth.uid(),
  type text not null check (type <> ''),
  title text,
  description text,
  content jsonb,
  content_hash text,
  tags text[] not null default '{}',
  is_favorited boolean not null default false,
  is_archived boolean not null default false,
  version integer not null default 1,
  parent_canvas_id uuid references canvas.canvas_items,
  session_id text,
  task_id text,
  project_id uuid references projects.projects on delete set null,
  conversation_id uuid,
  source_message_id uuid,
  artifact_index integer,
  source_type text,
  source_system text,
  source_id text,
  external_system text,
  external_id text,
  visibility text not null default 'organization',
  shown_to jsonb,
  published_to_web boolean not null default false,
  last_accessed_at timestamptz,
  created_by uuid default auth.uid(),
  created_at timestamptz not null default now(),
  updated_at timestamptz not null default now(),
  deleted_at timestamptz
);
create index on canvas.canvas_items (parent_canvas_id);

call private.open_to_members('canvas.canvas_items', 'select, insert, update, delete');
create policy published on canvas.canvas_items for select using (published_to_web);
-- All but whose it is.
grant select (id, type, content, title, description, is_favorited, is_archived, tags, session_id, source_message_id,
  task_id, created_at, updated_at, last_accessed_at, content_hash, project_id, conversation_id, artifact_index, version,
  parent_canvas_id, source_type, external_system, external_id, deleted_at, visibility, source_system, source_id, shown_to,
  published_to_web) on canvas.canvas_items to anon;

-- Every version of the item that this one is a version of, counted in the order in which they were saved.
create function canvas.cx_canvas_get_version_history(p_canvas_id uuid)
returns table (
  id uuid, type text, title text, content jsonb, version integer, chain_version bigint, parent_canvas_id uuid,
  user_id uuid, created_at timestamptz
) language sql stable
begin atomic
  with recursive earlier as (
    select i.id, i.parent_canvas_id from canvas.canvas_items i where i.id = p_canvas_id
    union
    select i.id, i.parent_canvas_id from canvas.canvas_items i join earlier e on i.id = e.parent_canvas_id
  ), chain as (
    select e.id from earlier e where e.parent_canvas_id is null
    union
    select i.id from canvas.canvas_items i join chain c on i.parent_canvas_id = c.id
  )
  select i.id, i.type, i.title, i.content, i.version, row_number() over (order by i.created_at, i.id),
    i.parent_canvas_id, i.user_id, i.created_at
  from canvas.canvas_items i join chain c using (id) where i.deleted_at is null order by i.created_at, i.id;
end;
