-- Tells a topic's listeners once the transaction is committed. A message may hold 8,000 bytes.
create function realtime.send(p_topic text, p_event text, p_payload jsonb) returns void language sql
  return pg_notify('realtime', jsonb_build_object('topic', p_topic, 'event', p_event, 'payload', p_payload)::text);

-- Null when they are too many to name: the listener then reads everything again.
create function realtime.named_ids(p_ids uuid[]) returns jsonb language sql immutable
  return case when cardinality(p_ids) <= 100 then to_jsonb(p_ids) end;

create function realtime.operation(p_trigger_operation text, p_was_archived boolean, p_is_archived boolean)
returns text language sql immutable
return case
  when p_trigger_operation = 'INSERT' then 'created'
  when p_trigger_operation = 'DELETE' then 'deleted'
  when p_is_archived and not p_was_archived then 'archived'
  when p_was_archived and not p_is_archived then 'restored'
  else 'updated'
end;

-- Runs a function once after each statement that writes a table. It finds the rows in `changed`, and after an
-- update their earlier state in `earlier`. PostgreSQL wants a trigger of its own for each operation.
create procedure realtime.after_writes(p_table regclass, p_call text) language plpgsql as $$
declare
  operation text;
  transitions text;
begin
  for operation, transitions in values
    ('insert', 'new table as changed'),
    ('update', 'old table as earlier new table as changed'),
    ('delete', 'old table as changed')
  loop
    execute format('create trigger %I after %s on %s referencing %s for each statement execute function %s',
      'broadcast_' || operation, operation, p_table, transitions, p_call);
  end loop;
end $$;

-- The query that gives such a function its rows, each with the word for what happened to it in `op`.
create function realtime.changes_query(p_trigger_operation text) returns text language sql immutable
return case p_trigger_operation
  when 'UPDATE' then 'select changed.*,
    realtime.operation(''UPDATE'', earlier.deleted_at is not null, changed.deleted_at is not null) as op
    from changed left join earlier using (id)'
  else format('select *, realtime.operation(%L, false, false) as op from changed', p_trigger_operation)
end;

-- Its argument is the entity type's token.
create function realtime.broadcast_entity_changes() returns trigger language plpgsql as $$
declare
  change record;
begin
  for change in execute format(
    'select organization_id, op, array_agg(id) as ids from (%s) changes group by 1, 2', realtime.changes_query(tg_op))
  loop
    perform realtime.send(format('ov:entity-changes:%s:%s', change.organization_id, tg_argv[0]), 'entity.changed',
      jsonb_strip_nulls(jsonb_build_object(
        'id', gen_random_uuid(), 'at', now(), 'entity_type', tg_argv[0], 'op', change.op,
        'op_id', left(private.request_header('x-orvek-op-id'), 200),
        'ids', coalesce(realtime.named_ids(change.ids), '[]'), 'organization_id', change.organization_id)));
  end loop;
  return null;
end $$;

-- Asked as the listener, at the join and again before every message.
create function realtime.may_listen(p_topic text) returns boolean language plpgsql stable as $$
begin
  return case
    when p_topic like 'ov:entity-changes:%:%' then split_part(p_topic, ':', 3) in (select iam.my_orgs()::text)
    when p_topic like 'custom:table:%' then exists (
      select from store.records where table_id = store.table_kernel_id() and 'custom:table:' || id = p_topic)
    else false
  end;
end $$;
