-- Comments on records. Whoever may see a record may see what is said about it.

create function private.sees_entity(p_entity_type text, p_entity_id uuid) returns boolean language plpgsql stable as $$
begin
  if p_entity_type = 'record' then
    return exists (
      select from store.records r, store.rows_by_ids(r.organization_id, array[r.id]) where r.id = p_entity_id);
  end if;
  return platform.entity_get(p_entity_type, array[p_entity_id]) -> 'rows' <> '[]';
end $$;

create table private.comments (
  id uuid primary key default gen_random_uuid(),
  entity_type text not null,
  entity_id uuid not null,
  parent_id uuid references private.comments on delete cascade,
  body text not null,
  suggested_text text,
  anchor jsonb,
  created_by uuid not null default auth.uid() references auth.users on delete cascade,
  created_by_tier text not null default 'person',
  author_agent_id uuid,
  author_agent_name text,
  created_at timestamptz not null default now(),
  resolved_at timestamptz,
  version integer not null default 1,
  edited_at timestamptz,
  client_request_id uuid
);
create index on private.comments (entity_type, entity_id);

-- It reads the names of people, so it runs as its owner. Its caller has checked what the person may see.
create function private.comments_on(p_entity_type text, p_entity_id uuid)
returns table (
  id uuid, parent_id uuid, body text, suggested_text text, anchor jsonb, created_by uuid, created_by_tier text,
  author_agent_id uuid, author_agent_name text, author_display_name text, author_email text, author_avatar_url text,
  created_at timestamptz, resolved_at timestamptz, version integer, edited_at timestamptz, client_request_id uuid
) language sql stable security definer
begin atomic
  select c.id, c.parent_id, c.body, c.suggested_text, c.anchor, c.created_by, c.created_by_tier, c.author_agent_id,
    c.author_agent_name, u.name, u.email, null::text, c.created_at, c.resolved_at, c.version, c.edited_at,
    c.client_request_id
  from private.comments c join auth.users u on u.id = c.created_by
  where c.entity_type = p_entity_type and c.entity_id = p_entity_id order by c.created_at, c.id;
end;

create function platform.cmt_list(p_entity_type text, p_entity_id uuid)
returns table (
  id uuid, parent_id uuid, body text, suggested_text text, anchor jsonb, created_by uuid, created_by_tier text,
  author_agent_id uuid, author_agent_name text, author_display_name text, author_email text, author_avatar_url text,
  created_at timestamptz, resolved_at timestamptz, version integer, edited_at timestamptz, client_request_id uuid
) language sql stable
begin atomic
  select c.* from private.comments_on(p_entity_type, p_entity_id) c
  where (select private.sees_entity(p_entity_type, p_entity_id));
end;
