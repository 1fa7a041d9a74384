import { findTemplateVariables } from '@quendal/rich-content/template-variables'
import type { ReactNode } from 'react'
import { VariableChipWithPeek } from './variable-chip-with-peek'

export const hasTemplateVariables = (text: string): boolean => findTemplateVariables(text).length > 0

/** The text with a chip in the place of each variable and section tag. */
export function splitVariableChips(text: string): ReactNode[] {
  const variables = findTemplateVariables(text)
  const pieces = variables.flatMap(({ name, raw, start }, index) => [
    text.slice(variables[index - 1]?.end ?? 0, start),
    <VariableChipWithPeek key={String(index)} data-name={name} data-raw={raw} />,
  ])
  const filled = [...pieces, text.slice(variables.at(-1)?.end ?? 0)].filter((piece) => piece !== '')
  return filled.length > 0 ? filled : [text]
}
