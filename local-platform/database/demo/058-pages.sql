-- Pages that companies have made themselves.
insert into site.pages (id, organization_id, compiled, css)
select pg_temp.row_id('page ' || key, 0), pg_temp.id_of('organizations', value ->> 'organization'), value -> 'compiled',
  value ->> 'css'
from jsonb_each(pg_temp.demo('pages'));
