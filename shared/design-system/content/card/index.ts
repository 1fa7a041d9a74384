export { CARD_SELECTED_CLASS, Card, type CardProps } from './card'
export { useCardSize } from './card-size'
export { CardAction, CardContent, CardDescription, CardFooter, CardHeader, CardTitle } from './parts'
