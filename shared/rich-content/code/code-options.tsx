import { sharedContext } from '@quendal/kit/shared-context'
import { type ReactNode, use } from 'react'

const CodeThemeContext = sharedContext('@quendal/rich-content/code-theme', 'orvek')
const CodeHeaderContext = sharedContext<'default' | 'compact'>('@quendal/rich-content/code-header', 'default')

interface OptionProps {
  value?: string | null
  children?: ReactNode
}

/** The colours of the code blocks inside. The usual ones change nothing, so that they leave a choice further out in force. */
export function CodeThemeProvider({ value, children }: OptionProps) {
  return value && value !== 'orvek' ? <CodeThemeContext value={value}>{children}</CodeThemeContext> : children
}

export const useCodeTheme = (): string => use(CodeThemeContext)

/** "compact" gives the code blocks inside a header of one line. */
export function CodeHeaderProvider({ value, children }: OptionProps) {
  return value === 'compact' ? <CodeHeaderContext value="compact">{children}</CodeHeaderContext> : children
}

export const useCodeHeader = (): 'default' | 'compact' => use(CodeHeaderContext)
