export { pageTrees } from './page-trees.ts'
export { writeTemplates } from './templates.ts'
