/*
 * Carries the gender mapping to components below the provider.
 */
import { createContext } from 'react';
import type { GenderMapping } from '../../domain/generated/records';

export const GenderMappingContext = createContext<GenderMapping | null | undefined>(null);
