-- Ben asks about a project, and an agent answers in the thread.
create temporary table talk on commit preserve rows as
select (pg_temp.demo('conversation') ->> 'id')::uuid as id, pg_temp.demo('conversation', 'comment') as comment,
  pg_temp.id_of('organizations', 'northwind') as organization_id, pg_temp.row_id('northwind', 1) as project_id,
  pg_temp.row_id('comment', 1) as root_id, pg_temp.row_id('comment', 2) as earlier_id,
  pg_temp.row_id('comment', 3) as reply_id;

insert into private.comments (id, entity_type, entity_id, parent_id, body, created_by, created_by_tier,
  author_agent_name, created_at)
select root_id, 'project', project_id, null::uuid, comment ->> 'body', pg_temp.id_of('people', 'ben'), 'person', null,
  timestamptz '2026-03-02 09:00Z' from talk
union all
select earlier_id, 'project', project_id, root_id, 'Good question. I will have it measured.',
  pg_temp.id_of('people', 'ada'), 'person', null, timestamptz '2026-03-02 09:20Z' from talk
union all
select reply_id, 'project', project_id, root_id, comment ->> 'reply', pg_temp.id_of('people', 'ada'), 'agent',
  'Warehouse assistant', timestamptz '2026-03-02 10:05Z' from talk;

insert into platform.orvek_action_ledger (key, organization_id, conversation_id, kind, type, message, receipt, created_at)
select 'reply-' || reply_id, organization_id, id, 'action', 'comment_reply', 'Replied to Ben’s comment.',
  jsonb_build_object('status', 'applied', 'thread', jsonb_build_object(
    'entity_type', 'project', 'entity_id', project_id, 'root_id', root_id, 'reply_id', reply_id,
    'handle', comment ->> 'handle')),
  timestamptz '2026-03-02 10:05Z'
from talk;

drop table talk;
