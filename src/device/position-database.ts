import { CapacitorSQLite } from '@capacitor-community/sqlite'
import type { PositionStore, QueuedPosition } from './position-store'

/** The functions of a database that the store needs. */
interface Database {
  run(statement: string, values?: unknown[]): Promise<void>
  query<Row>(statement: string): Promise<Row[]>
}

export async function storeIn(database: Database): Promise<PositionStore> {
  await database.run(
    'CREATE TABLE IF NOT EXISTS position (id INTEGER PRIMARY KEY, VehicleCode VARCHAR(50), Lat REAL, Lng REAL, GpsDate REAL, Note VARCHAR(100))',
  )
  return {
    add: ({ VehicleCode, Lat, Lng, GpsDate, Note }) =>
      database.run('INSERT INTO position (VehicleCode, Lat, Lng, GpsDate, Note) VALUES (?, ?, ?, ?, ?)', [
        VehicleCode,
        Lat,
        Lng,
        GpsDate,
        Note,
      ]),
    all: () =>
      database.query<QueuedPosition>('SELECT id, VehicleCode, Lat, Lng, GpsDate, Note FROM position ORDER BY id'),
    remove: (first, last) => database.run('DELETE FROM position WHERE id BETWEEN ? AND ?', [first, last]),
  }
}

const database = 'tmpPosition'

export async function openPositions(): Promise<PositionStore> {
  // The plug-in looks for tmpPositionSQLite.db. An earlier version of the app has kept the queue in tmpPosition.db.
  await CapacitorSQLite.moveDatabasesAndAddSuffix({ folderPath: 'default', dbNameList: [`${database}.db`] })
  // A connection may be left from before the web view was reloaded.
  await CapacitorSQLite.closeConnection({ database }).catch(() => {})
  await CapacitorSQLite.createConnection({ database, version: 1, encrypted: false, mode: 'no-encryption' })
  await CapacitorSQLite.open({ database })
  return storeIn({
    run: async (statement, values = []) => void (await CapacitorSQLite.run({ database, statement, values })),
    query: async <Row>(statement: string) =>
      ((await CapacitorSQLite.query({ database, statement, values: [] })).values ?? []) as Row[],
  })
}
