import type { SiteData } from '../../site-data/site-record/site-data'
import { Row, Rows } from './lists'
import { Part, QuietLink } from './page'

type Mine = SiteData['mine']

/** Each opens in the browser, as paying a bill does. */
export function FormsToFillIn({ forms }: Pick<Mine, 'forms'>) {
  if (forms.length === 0) return null
  return (
    <Part title="To fill in">
      <Rows>
        {forms.map((form) => (
          <Row key={form.href} icon="clipboard-list" title={form.title} end="on the website" href={form.href} />
        ))}
      </Rows>
    </Part>
  )
}

/** What came in through the company's forms: the person's own, or everybody's for those who run the company. */
export function SentRequests({ lists }: Pick<Mine, 'lists'>) {
  // The name of the form alone would read as if there were something to fill in.
  const yours = lists.length > 1 ? 'Your requests: ' : 'Your requests'
  return lists.map((list) => (
    <Part
      key={list.title}
      title={list.scope === 'yours' ? `${yours}${lists.length > 1 ? list.title : ''}` : list.title}
    >
      <Rows>
        {list.rows.map((row) => (
          <Row key={row.id} title={row.title} line={row.line} end={row.status ?? row.date} href={row.href} />
        ))}
      </Rows>
      {list.count > list.rows.length && (
        <p className="text-muted-foreground text-sm">
          {list.capped ? 'There are more of them.' : `There are ${list.count - list.rows.length} more.`}
        </p>
      )}
    </Part>
  ))
}

export function Appointments({ appointments, bookHref }: Pick<Mine, 'appointments' | 'bookHref'>) {
  if (appointments.length === 0 && !bookHref) return null
  return (
    <Part title="Appointments">
      {appointments.length > 0 && (
        <Rows>
          {appointments.map((visit) => (
            <Row
              key={`${visit.title} ${visit.date}`}
              icon="calendar-days"
              title={visit.title}
              line={visit.date}
              end={visit.status}
              href={visit.href}
            />
          ))}
        </Rows>
      )}
      {bookHref && (
        <p>
          <QuietLink href={bookHref}>Book an appointment</QuietLink>
        </p>
      )}
    </Part>
  )
}

export function Messages({ messages }: Pick<Mine, 'messages'>) {
  return (
    <Rows>
      {messages.map((message) => (
        <Row
          key={message.id}
          icon="message-square"
          title={message.body}
          // Another client may have written the others: some records are shared by several.
          line={message.by === 'you' ? `From you · ${message.on}` : message.on}
          end={message.date}
          href={message.href}
        />
      ))}
    </Rows>
  )
}
