insert into web.apps (id, name, kind, organization_id, start_page, icon, chat, draft, suggestion)
select app ->> 'id', app ->> 'name', app ->> 'kind', pg_temp.id_of('organizations', app ->> 'organization'),
  app ->> 'startPage', app ->> 'icon', app @> '{"chat": true}', app @> '{"draft": true}', app ->> 'suggestion'
from jsonb_array_elements(pg_temp.demo('apps')) app;

insert into web.app_people (app_id, user_id, section)
select app ->> 'id', pg_temp.id_of('people', person.key), person.value
from jsonb_array_elements(pg_temp.demo('apps')) app, jsonb_each_text(app -> 'people') person;
