export interface TableAlias {
  readonly kind: 'table'
  readonly tableId: string
  readonly organizationId: string
  readonly label?: string
}
