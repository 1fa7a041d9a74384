import { Button } from '@quendal/design-system/control-button'

interface StoppedNoticeProps {
  readonly what: 'page' | 'picture'
  onShow(): void
}

interface ShowNoticeProps extends StoppedNoticeProps {
  /** Why it isn't shown. */
  readonly says: string
}

/** In place of what is shown after a press. Pictures stand in paragraphs, so it is made of spans. */
export const ShowNotice = ({ says, what, onShow }: ShowNoticeProps) => (
  <span className="flex h-full flex-col items-center justify-center gap-2 rounded-lg border border-border p-4 text-callout text-label-secondary">
    <span role="status">{says}</span>
    <Button variant="outline" size="sm" onClick={onShow}>
      Show {what}
    </Button>
  </span>
)

/** In place of what has stopped its window the last time. */
export const StoppedNotice = (props: StoppedNoticeProps) => (
  <ShowNotice {...props} says={`This ${props.what} stopped answering.`} />
)
