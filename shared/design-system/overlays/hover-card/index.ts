export { HoverCardContent, type HoverCardContentProps } from './content'
export { HoverCard, type HoverCardProps } from './root'
export { HoverCardTrigger } from './trigger'
