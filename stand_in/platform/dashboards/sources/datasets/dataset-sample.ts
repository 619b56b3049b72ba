/*
 * Answers with a small fixed table that depends on neither state nor params. The seats rise by 150
 * from city to city: 400, 550, 700 and 850.
 */
import { type BoardSource, bound } from '../../board-source'

const CITIES = ['Bergen', 'Leeds', 'Lisbon', 'Tokyo']

export const SOURCE: BoardSource = {
  id: 'dataset.sample',
  read: () =>
    bound({
      dataset: {
        columns: [
          { key: 'city', label: 'City', type: 'string' },
          { key: 'seats', label: 'Seats', type: 'number' },
        ],
        rows: CITIES.map((city, index) => ({ city, seats: 400 + 150 * index })),
      },
    }),
}
