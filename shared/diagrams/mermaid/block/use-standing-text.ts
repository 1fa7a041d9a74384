import { type BlockEdit, useBlockEdit } from '@quendal/rich-content/artifacts/fields'
import { useMemo } from 'react'
import { toSidewaysFlowchart } from '../source/detect-type'

/**
 * The diagram's text as it stands on the page, for whoever changes it there: a flowchart that was turned to be read says so.
 * Choosing its first way again then writes its first text, which is kept as the person's own.
 */
export function useStandingText(source: string, isTurned: boolean): { text: string; edit: BlockEdit | undefined } {
  const edit = useBlockEdit()
  return useMemo(() => {
    const text = isTurned ? toSidewaysFlowchart(source) : undefined
    if (!edit || text === undefined) return { text: source, edit }
    const standing = (whole: string) => whole.replace(source, () => text)
    return {
      text,
      edit: { source: standing(edit.source), latest: () => standing(edit.latest()), write: edit.write },
    }
  }, [source, isTurned, edit])
}
