create table auth.users (
  id uuid primary key default gen_random_uuid(),
  email text not null unique,
  name text not null,
  password_hash text not null,
  confirmed_at timestamptz,
  created_at timestamptz not null default now()
);

create table auth.sessions (
  id uuid primary key default gen_random_uuid(),
  user_id uuid not null references auth.users on delete cascade,
  created_at timestamptz not null default now(),
  ended_at timestamptz
);

create table auth.refresh_tokens (
  digest text primary key,
  session_id uuid not null references auth.sessions on delete cascade,
  used boolean not null default false
);

-- Codes of one use. `facts` says what a code is bound to.
create table auth.codes (
  digest text primary key,
  purpose text not null,
  facts jsonb not null,
  expires_at timestamptz not null,
  used boolean not null default false
);

-- What would have been mailed. The mail page shows it.
create table auth.mails (
  id bigint generated always as identity primary key,
  recipient text not null,
  type text not null,
  code text not null,
  link text,
  sent_at timestamptz not null default now(),
  expires_at timestamptz not null,
  used boolean not null default false
);

-- Filled at a platform's first start, so that no two platforms accept each other's tokens.
create table auth.token_key (only_row boolean primary key default true check (only_row), secret text not null);

create function auth.uid() returns uuid language sql stable
  return (nullif(current_setting('request.jwt.claims', true), '')::jsonb ->> 'sub')::uuid;

create function private.request_header(p_name text) returns text language sql stable
  return nullif(current_setting('request.headers', true), '')::jsonb ->> p_name;

grant execute on function auth.uid to anon;
