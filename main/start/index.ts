export type { Application } from './application'
export type { Machine } from './machine'
export { startApplication } from './start-application'
