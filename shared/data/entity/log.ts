/** How the console lines of this folder begin. */
export const ENTITY_LOG = '[@quendal/data/entity]'
