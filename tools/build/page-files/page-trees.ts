import type { Plugin } from 'vite'
import { compilePageFile } from './compile.ts'

/** Imports a page file as the platform stores it: `import page from './page.tsx?page-tree'`. */
export const pageTrees = (): Plugin => ({
  name: 'page-trees',
  enforce: 'pre',
  load(id) {
    const [path = '', query] = id.split('?')
    if (query !== 'page-tree') return undefined
    return { code: `export default ${JSON.stringify(compilePageFile(path))}`, moduleType: 'js' }
  },
})
