// Compiles utility classes in the page. It is large, so a page loads it for the first class that its own sheet lacks.

import tokens from '@quendal/design-system/tokens.css?raw'
import { compile } from 'tailwindcss'
import { APPLET_ROOT } from './applet-root'
import { APPLET_THEME } from './own-theme'

export interface ClassCompiler {
  /** The rules of these classes, which hold in applets alone. */
  build(classes: readonly string[]): string
}

/**
 * `reference` keeps the themes' own variables out of what is compiled: written again, they would change the whole page.
 * The layer is that of the page's own utilities, so that the same rules win over the same others.
 */
const INPUT = `
@theme inline reference { ${APPLET_THEME} }
@import 'tokens.css' reference theme(inline);
@layer utilities { ${APPLET_ROOT} { @tailwind utilities; } }`

export async function startClassCompiler(): Promise<ClassCompiler> {
  const loadStylesheet = async (path: string, base: string) => ({ path, base, content: tokens })
  const compiler = await compile(INPUT, { loadStylesheet })
  return {
    build(classes) {
      try {
        return compiler.build([...classes])
      } catch (failure) {
        console.warn('[applets] the run-time compiler refused these classes', classes, failure)
        return ''
      }
    },
  }
}
