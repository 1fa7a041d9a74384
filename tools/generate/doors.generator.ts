// The one list of doors, read from the local platform's database: declarations with their types, door names,
// embed maps, and which functions only read. Run it after every change to the platform's schema.
import { Database } from '@quendal/local-platform/database'
import { readCatalog } from './doors/catalog'
import { doorFiles } from './doors/files'

export default async function generateDoors(): Promise<Record<string, string>> {
  const database = await Database.open()
  try {
    return doorFiles(await readCatalog(database))
  } finally {
    await database.close()
  }
}
