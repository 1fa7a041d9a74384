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
  title text not null check (title <> ''),
  description text,
  status text not null default 'open',
  created_by uuid default auth.uid(),
  created_at timestamptz not null default now(),
  deleted_at timestamptz
);
create index on projects.tasks (project_id);
call private.open_to_members('projects.tasks', 'select, insert');
