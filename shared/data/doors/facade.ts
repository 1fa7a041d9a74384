// The doors as pages open them. Each loads its body at its first call, so a page pays only for what it uses.
// The rarer table doors (`remove`, `archive`, …) are imported from `./table` by the feature that needs them.
import { bodiesOnFirstCall } from '../lazy'

const tableDoor = bodiesOnFirstCall(() => import('./table'))
export const read = tableDoor('read')
export const readOne = tableDoor('readOne')
export const readFirstWhere = tableDoor('readFirstWhere')
export const listAll = tableDoor('listAll')
export const page = tableDoor('page')
export const insert = tableDoor('insert')
export const update = tableDoor('update')
export const updateByKey = tableDoor('updateByKey')
export const organizationOfWrite = tableDoor('organizationOfWrite')

const pagedDoor = bodiesOnFirstCall(() => import('./functions/paged'))
export const callAll = pagedDoor('callAll')
export const callPaged = pagedDoor('callPaged')
