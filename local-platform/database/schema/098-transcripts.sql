create schema transcripts;
grant usage on schema transcripts to authenticated, service_role;

create table transcripts.transcripts (
  id uuid primary key default gen_random_uuid(),
  organization_id uuid not null references iam.organizations,
  title text not null check (title <> ''),
  description text not null default '',
  segments jsonb not null default '[]',
  metadata jsonb not null default '{}',
  audio_file_path text,
  video_file_path text,
  source_type text not null default 'other',
  tags text[] not null default '{}',
  folder_name text not null default 'Transcripts',
  version integer not null default 1,
  created_by uuid default auth.uid(),
  created_at timestamptz not null default now(),
  updated_by uuid,
  updated_at timestamptz not null default now(),
  deleted_at timestamptz
);

call private.open_to_members('transcripts.transcripts', 'select, insert, update, delete');
create trigger stamp before update on transcripts.transcripts for each row execute function private.stamp_update();
