-- What a client's own portals hold. These run as their owner, and ask `store.client_tables` and `store.client_rows` for
-- whatever they tell.

create function store.portal_json(p_portal store.portals, p_client_id uuid) returns jsonb language sql stable
return (
  select jsonb_build_object('organization_id', o.id, 'organization', o.name,
    'portal_id', p_portal.id, 'slug', p_portal.slug, 'title', p_portal.title,
    'client', client.data -> store.title_key(home), 'client_record_id', client.id,
    'client_row', p_portal.client_row || jsonb_build_object('table_id', client.table_id),
    'style', web.with_pictures(p_portal.style), 'access', p_portal.access, 'items', p_portal.items,
    'forms', p_portal.forms,
    'documents', p_portal.documents, 'pay', p_portal.pay, 'appointments', p_portal.appointments,
    'tables', (
      select coalesce(jsonb_agg(jsonb_build_object('table_id', t.table_id, 'name', shown.data -> 'name',
        'names_via', t.names_via, 'visible_fields', t.visible_fields, 'editable_fields', t.editable_fields,
        'comments', t.comments, 'stage', t.stage) order by t.sort), '[]')
      from store.portal_tables t join store.records shown on shown.id = t.table_id where t.portal_id = p_portal.id))
  from iam.organizations o, store.records client join store.records home on home.id = client.table_id
  where o.id = p_portal.organization_id and client.id = p_client_id);

create function custom.portal_me() returns jsonb language sql stable security definer
return jsonb_build_object('signed_in', auth.uid() is not null, 'user_id', auth.uid(),
  'external', auth.uid() is not null and not exists (select from iam.my_orgs()),
  'portals', (
    select coalesce(jsonb_agg(store.portal_json(p, c.record_id) order by p.created_at, p.slug), '[]')
    from store.portal_clients c join store.portals p on p.id = c.portal_id where c.user_id = auth.uid()));
grant execute on function custom.portal_me to anon;

create function store.require_client_of(p_portal_id uuid) returns void language plpgsql stable as $$
begin
  if not exists (select from store.client_tables(p_portal_id)) then
    raise 'This portal is not open to you.' using errcode = '42501';
  end if;
end $$;

create function custom.portal_record_files(p_organization_id uuid, p_portal_id uuid, p_record_ids uuid[])
returns jsonb language sql stable security definer
begin atomic
  select store.require_client_of(p_portal_id);
  select coalesce(jsonb_agg(jsonb_build_object('file_id', id, 'name', name, 'mime', mime, 'record_id', record_id,
    'field_key', field_key) order by array_position(p_record_ids, record_id), created_at), '[]')
  from store.client_files(p_organization_id, p_portal_id) where record_id = any (p_record_ids);
end;

-- Clients read the threads of those tables alone whose portal has comments on.
create function store.has_open_thread(p_organization_id uuid, p_record_id uuid) returns boolean language sql stable
return case when store.is_only_client(p_organization_id) then exists (
    select from store.client_tables() shown, store.client_rows(p_organization_id, shown.table_id, array[p_record_id])
    where shown.comments)
  else exists (select from store.seen_record(p_organization_id, p_record_id)) end;

-- For callers who have passed the test above.
create function store.thread_json(p_record_id uuid, p_include_resolved boolean)
returns jsonb language sql stable security definer
return (
  select coalesce(jsonb_agg(jsonb_build_object('id', id, 'body', body, 'created_at', created_at,
    'created_by', created_by, 'resolved_at', resolved_at) order by created_at, id), '[]')
  from store.comments where record_id = p_record_id and (p_include_resolved or resolved_at is null));

create function custom.io_comments(p_organization_id uuid, p_record_id uuid, p_include_resolved boolean default false)
returns jsonb language plpgsql stable as $$
begin
  if not store.has_open_thread(p_organization_id, p_record_id) then
    perform private.refuse_missing_record(p_record_id);
  end if;
  return store.thread_json(p_record_id, p_include_resolved);
end $$;

create function custom.portal_owed(p_organization_id uuid, p_portal_id uuid, p_record_ids uuid[])
returns jsonb language sql stable security definer
begin atomic
  select store.require_client_of(p_portal_id);
  with hers as (
    select r.id, r.table_id, r.data from store.client_rows_by_ids(p_organization_id, p_record_ids, p_portal_id) seen
      join store.records r on r.id = seen.id
  )
  select jsonb_build_object(
    'asks', (
      select coalesce(jsonb_agg(to_jsonb(ask)), '[]') from store.payment_asks ask
      where ask.table_id in (select table_id from store.client_tables(p_portal_id))),
    -- The values that the rules read, also those that the client's portal does not show.
    'records', (
      select coalesce(jsonb_agg(jsonb_build_object('id', hers.id, 'values', jsonb_strip_nulls(coalesce((
        select jsonb_build_object(coalesce(ask.amount_field, '_'), hers.data -> ask.amount_field,
          coalesce(ask.word_field, '_'), hers.data -> ask.word_field)
        from store.payment_asks ask where ask.table_id = hers.table_id), '{}')))), '[]') from hers),
    'payments', (
      select coalesce(jsonb_agg(jsonb_build_object('record_id', paid.record_id, 'status', paid.status)
        order by paid.created_at, paid.id), '[]')
      from store.payments paid where paid.record_id in (select id from hers)),
    'account', o.settings -> 'payments', 'business', o.settings -> 'business')
  from iam.organizations o join store.portals p on p.organization_id = o.id
  where p.id = p_portal_id and o.id = p_organization_id;
end;

-- A number or a chart of a portal, worked out over the caller's own rows.
create function custom.portal_chart(p_portal_id uuid, p_block jsonb) returns jsonb language plpgsql stable as $$
declare
  home_id uuid := p_block ->> 'table_id';
  key text := nullif(p_block ->> 'group_by', '');
  measure jsonb := jsonb_strip_nulls(jsonb_build_object('op', coalesce(p_block ->> 'measure_op', 'count'),
    'key', case when p_block ->> 'measure_op' <> 'count' then p_block ->> 'measure_key' end));
  shown record;
  totals jsonb;
begin
  perform store.require_client_of(p_portal_id);
  select * into shown from store.client_tables(p_portal_id) where table_id = home_id and only_id is null;
  if not found then
    raise 'This item reads a table this portal does not show.' using errcode = '42501';
  elsif key <> all (shown.visible_fields) then
    raise 'This chart groups by a field this portal does not show.' using errcode = '42501';
  elsif measure ->> 'key' <> all (shown.visible_fields) then
    raise 'This item adds up a field this portal does not show.' using errcode = '42501';
  elsif exists (select from jsonb_object_keys(coalesce(nullif(p_block -> 'filter', 'null'), '{}')) filtered
      where filtered <> all (shown.visible_fields)) then
    raise 'This item filters on a field this portal does not show.' using errcode = '42501';
  end if;
  totals := store.grouped(store.client_source(shown.organization_id, home_id, p_portal_id),
    store.groups_by_keys(array[key]), jsonb_build_array(measure), coalesce(nullif(p_block -> 'filter', 'null'), '{}'));
  return jsonb_build_object('title', coalesce(p_block ->> 'title', ''), 'kind', p_block -> 'kind', 'table_id', home_id,
    'group_by', case when key is null then '[]' else jsonb_build_array(key) end,
    'measures', jsonb_build_array(measure),
    -- Stages are stored by their keys, which are no words.
    'rows', (
      select coalesce(jsonb_agg(case when key = shown.stage ->> 'field' then jsonb_set(total, array['groups', key],
          coalesce((select stage -> 'label' from jsonb_array_elements(shown.stage -> 'stages') stage
            where stage -> 'key' = total -> 'groups' -> key), total -> 'groups' -> key, 'null'))
        else total end order by n), '[]')
      from jsonb_array_elements(totals) with ordinality listed (total, n)));
end $$;
