export { type Caller, Database } from './database'
