import { Button } from '@quendal/design-system/control-button'
import { useOwnZone } from '@quendal/design-system/relative-time'
import { capitalize } from '@quendal/kit/capitalize'
import { fieldLabel } from '@quendal/kit/format'
import { formatDateTime } from '@quendal/kit/format-time'
import { wholeStart } from '@quendal/kit/whole-characters'
import type { ConversationHistory } from './slots'

const MINUTE: Intl.DateTimeFormatOptions = { month: 'short', day: 'numeric', hour: 'numeric', minute: '2-digit' }

/** More than fits a line. Screen readers would read out the whole of a long message each time. */
const LONGEST_NAME = 100

/** The runs of a job, each of which opens its conversation. */
export const PastConversations = ({ runs, isRead, current, open, startNew }: ConversationHistory) => {
  useOwnZone()
  return (
    <nav aria-label="Past conversations" data-applet-history="" className="flex min-w-0 flex-col gap-1 p-3">
      <Button variant="outline" className="mb-2" onClick={startNew}>
        New conversation
      </Button>
      {isRead && runs.length === 0 && <p className="px-2 text-muted-foreground">No past conversations</p>}
      {runs.map(({ ref, status, startedAt, userInput }) => (
        <Button
          key={ref.requestId}
          variant="quiet"
          pressed={ref.conversationId === current?.conversationId}
          title={capitalize(fieldLabel(status).toLowerCase())}
          className="h-auto justify-start py-1.5 text-left"
          onClick={() => void open(ref)}
        >
          <span className="flex min-w-0 flex-col">
            {userInput && <span className="truncate">{wholeStart(userInput, LONGEST_NAME)}</span>}
            <span className={userInput && 'truncate text-footnote text-muted-foreground'}>
              {formatDateTime(startedAt, MINUTE)}
            </span>
          </span>
        </Button>
      ))}
    </nav>
  )
}
