create table projects.projects (
  id uuid primary key default gen_random_uuid(),
  organization_id uuid not null references iam.organizations,
  name text not null check (name <> ''),
  slug text,
  description text,
  status text not null default 'active',
  priority integer,
  tags text[] not null default '{}',
  settings jsonb not null default '{}',
  start_date date,
  target_date date,
  version integer not null default 1,
  created_by uuid default auth.uid(),
  created_at timestamptz not null default now(),
  updated_by uuid,
  updated_at timestamptz not null default now(),
  deleted_at timestamptz
);
create index on projects.projects (organization_id);

call private.open_to_members('projects.projects', 'select, insert, update, delete');
create trigger stamp before update on projects.projects for each row execute function private.stamp_update();
call realtime.after_writes('projects.projects', $$realtime.broadcast_entity_changes('project')$$);

insert into platform.entity_types values ('project', 'Project', 'projects', 'projects', 'name');

create table projects.tasks (
  id uuid primary key default gen_random_uuid(),
  organization_id uuid not null references iam.organizations,
  project_id uuid references projects.projects on delete cascade,
  parent_task_id uuid references projects.tasks on delete cascade,
  title text not null check (title <> ''),
  description text,
  status text not null default 'open',
  created_by uuid default auth.uid(),
  created_at timestamptz not null default now(),
  deleted_at timestamptz
);
create index on projects.tasks (project_id);
call private.open_to_members('projects.tasks', 'select, insert, update');

-- What the server's actions make, as the person who asks for it. Their input names the organization.
create function private.create_project(p_input jsonb) returns jsonb language sql
begin atomic
  insert into projects.projects (organization_id, name, slug, description, settings)
  values ((p_input ->> 'organization_id')::uuid, p_input ->> 'name', p_input ->> 'slug', p_input ->> 'description',
    coalesce(p_input -> 'settings', '{}'))
  returning to_jsonb(projects);
end;

create function private.create_task(p_input jsonb) returns jsonb language plpgsql as $$
declare
  organization uuid := p_input ->> 'organization_id';
  project uuid := p_input ->> 'project_id';
  parent uuid := p_input ->> 'parent_task_id';
  made projects.tasks;
begin
  if project is not null and not exists (
    select from projects.projects where id = project and organization_id = organization and deleted_at is null) then
    raise 'There is no such project in this organization.' using errcode = '23503';
  end if;
  if parent is not null and not exists (
    select from projects.tasks where id = parent and organization_id = organization and deleted_at is null) then
    raise 'There is no such task in this organization.' using errcode = '23503';
  end if;
  insert into projects.tasks (organization_id, project_id, parent_task_id, title, description, status)
  values (organization, project, parent, p_input ->> 'title', p_input ->> 'description',
    coalesce(p_input ->> 'status', 'inbox'))
  returning * into made;
  return to_jsonb(made);
end $$;

-- A field that is left out stays as it is.
create function private.update_project(p_input jsonb) returns jsonb language plpgsql as $$
declare
  changed projects.projects;
begin
  update projects.projects project
  set (name, description, status, start_date, target_date) = (
    select given.name, given.description, given.status, given.start_date, given.target_date
    from jsonb_populate_record(project, p_input) given)
  where id = (p_input ->> 'id')::uuid and organization_id = (p_input ->> 'organization_id')::uuid and deleted_at is null
  returning * into changed;
  if not found then
    raise 'There is no such project in this organization.' using errcode = '23503';
  end if;
  return to_jsonb(changed);
end $$;

create function private.update_task(p_input jsonb) returns jsonb language plpgsql as $$
declare
  changed projects.tasks;
begin
  update projects.tasks task
  set (title, description, status) = (
    select given.title, given.description, given.status from jsonb_populate_record(task, p_input) given)
  where id = (p_input ->> 'id')::uuid and organization_id = (p_input ->> 'organization_id')::uuid and deleted_at is null
  returning * into changed;
  if not found then
    raise 'There is no such task in this organization.' using errcode = '23503';
  end if;
  return to_jsonb(changed);
end $$;

-- What is deleted already is gone, which is all that was asked for.
create function private.delete_project(p_input jsonb) returns jsonb language sql
begin atomic
  update projects.projects set deleted_at = coalesce(deleted_at, now())
  where id = (p_input ->> 'id')::uuid and organization_id = (p_input ->> 'organization_id')::uuid
  returning to_jsonb(projects);
end;

create function private.delete_task(p_input jsonb) returns jsonb language sql
begin atomic
  update projects.tasks set deleted_at = coalesce(deleted_at, now())
  where id = (p_input ->> 'id')::uuid and organization_id = (p_input ->> 'organization_id')::uuid
  returning to_jsonb(tasks);
end;
