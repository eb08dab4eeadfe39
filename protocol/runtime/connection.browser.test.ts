import { inject } from 'vitest'
import { exchanges } from './connection.cases.ts'

exchanges(() => inject('peer'))
