import { buildLocalCopy } from './local-copy'

if (!(await buildLocalCopy())) console.log('Nothing has changed since the last build.')
