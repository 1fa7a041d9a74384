import { EmptyCard, type EmptyCardProps } from './empty-card'
import { PageInvitation, type PageInvitationProps } from './page-invitation'

export type EmptyStateCardProps =
  (PageInvitationProps & { form: 'invitation' }) | (EmptyCardProps & { form?: undefined })

/** What a page shows while it has nothing yet, with a way to start. */
export function EmptyStateCard(props: EmptyStateCardProps) {
  return props.form === 'invitation' ? <PageInvitation {...props} /> : <EmptyCard {...props} />
}
