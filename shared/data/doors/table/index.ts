// The bodies of the table doors. Pages reach the common ones through the facade, which loads this on first use.
export { insert, organizationOfWrite, rowsToCreate } from './insert'
export { COUNT_UNAVAILABLE, count, listAll, page } from './list'
export { read, readFirstWhere, readOne, readOneByKey } from './read-one'
export { updateWhere } from './update-where'
export { archive, remove, update, updateByKey } from './write-row'
