insert into app.definition (slug, name, organization_id, files, entry, pages, sources, mandates, layout_config, status,
  published_at, created_by)
select slug, name, organization_id, files, entry, pages, sources, mandates, layout_config, 'published', now(),
  pg_temp.id_of('people', 'ada')
from jsonb_populate_recordset(null::app.definition, pg_temp.demo('applets'));
