import { configure } from '@testing-library/react';
import { WAIT_TIMEOUT_MS } from './waitTimeout';

configure({ asyncUtilTimeout: WAIT_TIMEOUT_MS });
