import { inject } from 'vitest'
import { defineConnectionTests } from './connection.sharedTests.ts'

defineConnectionTests(() => inject('peer'))
