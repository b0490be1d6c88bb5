/*
 * A search field that writes its words into the filter model of the grid after a short pause. The
 * typed text is kept apart from the words in the model, because spaces would otherwise disappear
 * during typing. Changes flow both ways: typing sets the model through a timer, and a model
 * changed elsewhere replaces the text.
 */
import ClearIcon from '@mui/icons-material/ClearRounded';
import SearchIcon from '@mui/icons-material/SearchRounded';
import { IconButton, InputAdornment, TextField, type SxProps, type Theme } from '@mui/material';
import { useEffect, useRef, useState } from 'react';
import { useGrid } from '../state/GridContext';

interface GridQuickFilterProps {
  debounceMs?: number;
  sx?: SxProps<Theme>;
}

/** Finds rows that contain every typed word. */
export function GridQuickFilter({ debounceMs = 150, sx }: GridQuickFilterProps) {
  const { texts, filterModel, setFilterModel } = useGrid();
  const words = (filterModel.quickFilterValues ?? []).join(' ');
  const [text, setText] = useState(words);
  // The words from the model that were last handled, used to notice a change during rendering.
  const [shownWords, setShownWords] = useState(words);
  const timer = useRef<ReturnType<typeof setTimeout>>(undefined);
  // Cancels a search that is still waiting when the field is removed.
  useEffect(() => () => clearTimeout(timer.current), []);

  // The search text can also change without typing, for example when a view clears its filters.
  if (words !== shownWords) {
    // Without this, the condition would stay true and the component would render again without
    // end.
    setShownWords(words);
    // Typing "anna " puts "anna" into the model. The words are equal, so the text keeps its
    // trailing space and the user can go on with the next word.
    if (words !== wordsOf(text).join(' ')) setText(words);
  }

  // Escape and the clear button use a delay of 0 but the same timer, so they also cancel a search
  // that is waiting.
  const search = (typed: string, delay: number) => {
    setText(typed);
    clearTimeout(timer.current);
    timer.current = setTimeout(
      () => setFilterModel({ ...filterModel, quickFilterValues: wordsOf(typed) }),
      delay,
    );
  };

  return (
    <TextField
      size="small"
      placeholder={texts.toolbarQuickFilterPlaceholder}
      value={text}
      onChange={(event) => search(event.target.value, debounceMs)}
      onKeyDown={(event) => event.key === 'Escape' && search('', 0)}
      sx={{ width: 220, '& .MuiInputBase-input': { py: 0.75, fontSize: 13.5 }, ...(sx as object) }}
      slotProps={{
        htmlInput: { 'aria-label': texts.toolbarQuickFilterLabel },
        input: {
          startAdornment: (
            <InputAdornment position="start">
              <SearchIcon fontSize="small" />
            </InputAdornment>
          ),
          endAdornment: text !== '' && (
            <IconButton
              size="small"
              aria-label={texts.toolbarQuickFilterDeleteIconLabel}
              onClick={() => search('', 0)}
            >
              <ClearIcon fontSize="small" />
            </IconButton>
          ),
        },
      }}
    />
  );
}

function wordsOf(text: string): string[] {
  // Spaces at the edges produce empty parts: " anna  smith " gives `['anna', 'smith']`, and an
  // empty field gives `[]`.
  return text.split(/\s+/).filter((word) => word !== '');
}
