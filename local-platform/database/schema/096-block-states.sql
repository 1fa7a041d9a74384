-- What each person does in the blocks of a message, such as ticks and answers.
create schema chat;
grant usage on schema chat to authenticated, service_role;

create table private.block_states (
  user_id uuid not null default auth.uid() references auth.users on delete cascade,
  entity_type text not null,
  entity_id uuid not null,
  block_key text not null,
  kind text,
  state jsonb not null,
  updated_at timestamptz not null default now(),
  primary key (user_id, entity_type, entity_id, block_key)
);
alter table private.block_states enable row level security;
create policy own on private.block_states using (user_id = auth.uid());
grant select, insert, update on private.block_states to authenticated;

-- A null in the patch removes that entry.
create function private.patched(p_state jsonb, p_patch jsonb) returns jsonb language sql immutable
  return case when jsonb_typeof(p_state) = 'object' and jsonb_typeof(p_patch) = 'object' then
    (select coalesce(jsonb_object_agg(key, value), '{}') from jsonb_each(p_state || p_patch) where value <> 'null')
  else p_patch end;

create function chat.block_state_list(p_entity_type text, p_entity_ids uuid[])
returns table (entity_id uuid, block_key text, kind text, state jsonb, updated_at timestamptz) language sql stable
begin atomic
  select s.entity_id, s.block_key, s.kind, s.state, s.updated_at from private.block_states s
  where s.entity_type = p_entity_type and s.entity_id = any (p_entity_ids) order by s.updated_at desc, s.block_key;
end;

create function chat.block_state_set(
  p_entity_type text, p_entity_id uuid, p_block_key text, p_kind text, p_scope text, p_patch jsonb,
  p_fingerprint text default null, p_client_request_id uuid default null
) returns jsonb language plpgsql as $$
declare
  saved private.block_states;
begin
  if p_scope is distinct from 'viewer' then
    raise 'Blocks have a state for each viewer alone.' using errcode = '22023';
  end if;
  insert into private.block_states as known (entity_type, entity_id, block_key, kind, state)
  values (p_entity_type, p_entity_id, p_block_key, p_kind, private.patched('{}', p_patch))
  on conflict (user_id, entity_type, entity_id, block_key)
    do update set state = private.patched(known.state, p_patch), kind = excluded.kind, updated_at = now()
  returning * into saved;
  return to_jsonb(saved) - 'user_id';
end $$;
