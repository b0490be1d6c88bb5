import { alpha, useTheme } from '@mui/material/styles';
import { use } from 'react';
import { mapGenderValue } from '../../domain/rules/genderMapping';
import { getParticipantGenderColor } from '../../grids/columns/colors';
import { GenderMappingContext } from './genderMappingContext';
import { useFittedText } from './useFittedText';

interface PersonNameProps {
  person: { name?: string | null; gender?: string | null };
  /** By default, the colour for women is softened. */
  isOpaque?: boolean;
  /** Cuts off a long name instead of using a smaller font, which would blur a bitmap font. */
  keepsSize?: boolean;
}

export function PersonName({ person, isOpaque = false, keepsSize = false }: PersonNameProps) {
  const mapping = use(GenderMappingContext);
  const color = getParticipantGenderColor(mapping, person, useTheme());
  const isSoftened = !isOpaque && mapGenderValue(mapping, person.gender).isFemale;
  const name = person.name || '—';
  const ref = useFittedText(name, keepsSize ? 1 : undefined);
  return (
    <span ref={ref} className="one-line" style={{ color: isSoftened ? alpha(color, 0.7) : color }}>
      {name}
    </span>
  );
}
