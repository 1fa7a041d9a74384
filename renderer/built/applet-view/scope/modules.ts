// The modules that applets may import, beside those that all stored code gets. Each loads with the first applet that
// imports it.
import { provideScopeEntries, type ScopeLoader } from '@quendal/code-runtime/scope/provided-modules'
import type { RecordsPage } from './record-parts'

const kit = () => import('@quendal/applets/kit')
const blocks = () => import('./blocks')
const markdown = () => import('@quendal/rich-content/blocks/app-bindings/markdown')

const MODULES: Readonly<Record<string, ScopeLoader>> = {
  '@quendal/applets/react': kit,
  '@/applets': kit,
  '@/components/MarkdownStream': markdown,
  '@/components/Markdown': markdown,
  '@/components/markdown': markdown,
  '@/components/mardown': markdown,
  '@quendal/data/tasks/one-task': () => import('@quendal/data/tasks'),
  '@quendal/design-system/data-table': () => import('@quendal/data-table/board/data-table'),
  '@quendal/design-system/lite-table': () => import('@quendal/design-system/lite-table'),
  '@quendal/diff/react': () => import('@quendal/diff/react'),
  '@quendal/kit/format': () => import('@quendal/kit/format'),
  '@quendal/kit/format-time': () => import('@quendal/kit/format-time'),
  '@quendal/print/pdf': () => import('@quendal/print/capture/pdf'),
  '@quendal/rich-content/artifacts/blocks/tasks/TasksBlock': blocks,
  '@quendal/rich-content/display/blocks/chart/ChartBlock': blocks,
  '@quendal/records': () => import('@quendal/records'),
}

export function provideAppletModules(page: RecordsPage): void {
  provideScopeEntries({
    ...MODULES,
    async '@quendal/records-ui'() {
      const { recordParts } = await import('./record-parts')
      return recordParts(await import('@quendal/records-ui'), page)
    },
    async '@quendal/records-ui/pickers'() {
      const { recordParts } = await import('./record-parts')
      return recordParts(await import('@quendal/records-ui/pickers'), page)
    },
  })
}
