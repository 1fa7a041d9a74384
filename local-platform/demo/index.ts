export { type AppKind, DEMO_APPS, DEMO_STARTER, type DemoApp, type StartPage } from './apps'
export { DEMO_ORGANIZATIONS, type DemoOrganization } from './organizations'
export { DEMO_PEOPLE, type DemoPerson } from './people'
export { DEMO_PROJECT_COUNTS, DEMO_TABLES } from './tables'
