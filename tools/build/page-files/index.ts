export { type CompiledPage, compilePageFile } from './compile.ts'
export { pageTrees } from './page-trees.ts'
export { writeTemplates } from './templates.ts'
