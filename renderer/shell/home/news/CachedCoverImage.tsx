import type { SvgIconComponent } from '@mui/icons-material';
import Box from '@mui/material/Box';
import { useEffect, useState } from 'react';
import { readCachedCover } from './newsCache';

/** An icon replaces a missing or broken image. */
export function CachedCoverImage({ src, icon: Icon }: { src: string | undefined; icon: SvgIconComponent }) {
  const [cached, setCached] = useState<{ src: string; url: string }>();
  const [failed, setFailed] = useState<string>();

  useEffect(() => {
    if (!src) return;
    let url: string | null | undefined;
    void readCachedCover(src).then((picture) => {
      if (!picture || url === null) return;
      url = URL.createObjectURL(picture);
      setCached({ src, url });
    });
    return () => {
      if (url) URL.revokeObjectURL(url);
      url = null;
    };
  }, [src]);

  const shown = cached && cached.src === src ? cached.url : src;
  if (!shown || shown === failed) {
    return (
      <Box
        sx={{
          display: 'grid',
          placeItems: 'center',
          flexShrink: 0,
          width: 48,
          height: 48,
          borderRadius: 2,
          bgcolor: 'secondary.main',
        }}
      >
        <Icon />
      </Box>
    );
  }
  return (
    <Box
      component="img"
      alt=""
      src={shown}
      onError={() => setFailed(shown)}
      sx={{
        flexShrink: 0,
        width: 128,
        height: 92,
        objectFit: 'cover',
        borderRadius: 2,
        border: 1,
        borderColor: 'divider',
      }}
    />
  );
}
