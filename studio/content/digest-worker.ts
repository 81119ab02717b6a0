import { parentPort, workerData } from 'node:worker_threads'

import { digest } from './digests.ts'
import type { DigestTask } from './digests.ts'

parentPort?.postMessage(digest(workerData as DigestTask))
