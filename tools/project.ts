import { join } from 'node:path'

export const PROJECT_FOLDER = join(import.meta.dirname, '..')

/** What belongs to this computer alone: certificates, keys, demo data, caches. Git ignores it. */
export const LOCAL_FOLDER = join(PROJECT_FOLDER, '.local')
