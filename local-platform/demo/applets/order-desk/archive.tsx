import { ArchivedRows } from '@quendal/applets/react'

export default function Archive() {
  return <ArchivedRows source="orders" label="Archived orders" />
}
