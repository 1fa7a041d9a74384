-- A visitor, a signed-in person, and the platform's own services.
create role anon nologin;
create role authenticated nologin;
create role service_role nologin bypassrls;

-- Served over REST (see rest/catalog.ts).
create schema iam;
create schema hub;
create schema platform;
create schema projects;
create schema ops;
create schema custom;
create schema stand_in;

-- Not served: helpers, the record store's own tables, and the state of the other services.
create schema private;
create schema store;
create schema site;
create schema auth;
create schema realtime;
create schema web;

grant usage on schema public, iam, hub, platform, projects, ops, custom, stand_in, private, store, auth, realtime
  to anon, authenticated, service_role;

-- A new function is open to whoever is signed in, and to no visitor. A new table is closed until it is granted.
alter default privileges revoke execute on functions from public;
alter default privileges grant execute on functions to authenticated, service_role;
alter default privileges grant all on tables to service_role;
