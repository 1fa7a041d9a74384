/*
 * Copies a block's source to the clipboard and offers a button for it. After a successful copy the
 * button shows a check for COPIED_MS and then its copy glyph again; a failed copy raises an error
 * toast.
 */
import { Button } from '@quendal/design-system/control-button'
import { CheckGlyph, CopyGlyph } from '@quendal/icons/glyphs'
import { copyTextToClipboard } from '@quendal/kit/clipboard'
import { toast } from '@quendal/kit/notify'
import { useEffect, useState } from 'react'

const COPIED_MS = 1200

/** Copies a block exactly as it is written. Answers whether that went well. */
export async function copyExactSource(source: string): Promise<boolean> {
  const isCopied = await copyTextToClipboard(source)
  if (!isCopied) toast.error('Copy failed — your browser blocked clipboard access.')
  return isCopied
}

/** Without a source it is off. */
export function CopySourceButton({ source }: { source: string | undefined }) {
  const [isCopied, setCopied] = useState(false)
  // Another successful click while the check shows leaves the state at true, so the running timer
  // isn't restarted. Unmounting clears it.
  useEffect(() => {
    if (!isCopied) return
    const timer = setTimeout(() => setCopied(false), COPIED_MS)
    return () => clearTimeout(timer)
  }, [isCopied])
  return (
    <Button
      variant="quiet"
      icon={isCopied ? <CheckGlyph /> : <CopyGlyph />}
      aria-label="Copy source"
      title="Copy its exact source"
      disabled={source === undefined}
      onClick={async () => setCopied(source !== undefined && (await copyExactSource(source)))}
    />
  )
}
