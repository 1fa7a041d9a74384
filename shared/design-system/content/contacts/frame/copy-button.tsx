import { Button } from '@quendal/design-system/control-button'
import { CheckGlyph, CopyGlyph } from '@quendal/icons/glyphs'
import { copyWithNotice } from '@quendal/kit/clipboard'
import { type MouseEvent, useEffect, useState } from 'react'

const COPIED_MS = 1200

export function ContactCopyButton({ kind, text, className }: { kind: string; text: string; className?: string }) {
  const [copied, setCopied] = useState(false)
  useEffect(() => {
    if (!copied) return
    const timer = setTimeout(() => setCopied(false), COPIED_MS)
    return () => clearTimeout(timer)
  }, [copied])

  const label = `Copy ${kind}`
  function copy(event: MouseEvent) {
    // It may stand in a link or in a row that opens something.
    event.preventDefault()
    event.stopPropagation()
    void copyWithNotice(text).then(setCopied)
  }
  return (
    <Button
      variant="quiet"
      size="xs"
      data-orvek-contact-copy=""
      className={className}
      aria-label={label}
      title={copied ? 'Copied' : label}
      icon={copied ? <CheckGlyph size="1em" /> : <CopyGlyph size="1em" />}
      onClick={copy}
    />
  )
}
