import { Button } from '@quendal/design-system/control-button'

interface StoppedNoticeProps {
  readonly what: 'page' | 'picture'
  onShow(): void
}

/** In place of what has stopped its window the last time. Pictures stand in paragraphs, so it is made of spans. */
export const StoppedNotice = ({ what, onShow }: StoppedNoticeProps) => (
  <span className="flex h-full flex-col items-center justify-center gap-2 rounded-lg border border-border p-4 text-callout text-label-secondary">
    <span role="status">This {what} stopped answering.</span>
    <Button variant="outline" size="sm" onClick={onShow}>
      Show {what}
    </Button>
  </span>
)
