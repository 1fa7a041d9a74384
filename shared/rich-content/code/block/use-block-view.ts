import { useKindFullScreen } from '@quendal/rich-content/blocks/full-screen'
import { useState } from 'react'

/** A block with no more lines than these is never folded. */
const FEWEST_LINES = 5

export type BlockView = ReturnType<typeof useBlockView>

/** How a block shows its text. */
export function useBlockView(text: string, wrapsAtFirst: boolean) {
  const [foldWanted, setFoldWanted] = useState(false)
  const [isEditing, setEditing] = useState(false)
  const [wraps, setWraps] = useState(wrapsAtFirst)
  const [hasMinimap, setMinimap] = useState(false)
  const [formatRequests, setFormatRequests] = useState(0)
  const { active: isFullScreen } = useKindFullScreen()

  const lineCount = text.split('\n').length
  const canFold = lineCount > FEWEST_LINES && !isEditing
  return {
    lineCount,
    hasFewLines: lineCount <= FEWEST_LINES,
    canFold,
    isFolded: foldWanted && canFold && !isFullScreen,
    isFullScreen,
    isEditing,
    wraps,
    hasMinimap,
    formatRequests,
    toggleFold() {
      if (canFold) setFoldWanted(!foldWanted)
    },
    toggleEditing() {
      if (!isEditing) setFoldWanted(false)
      setEditing(!isEditing)
    },
    toggleWrap: () => setWraps(!wraps),
    toggleMinimap: () => setMinimap(!hasMinimap),
    requestFormat: () => setFormatRequests(formatRequests + 1),
  }
}
