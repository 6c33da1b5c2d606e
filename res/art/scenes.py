"""The scenes of the expansion store: the colours that the map wears in each, and what grows there."""
import winter_plants
from studio import green

# `deep`: how much of the tufts' colour the meadows have. Of the woods, the first four kinds stand along the streets too. `beds` are flowers that go together, or berries in the snow.
SUMMER = {'grass': '#9cc57c', 'road': '#8f96b0', 'paving': '#d2c3ac', 'floor': '#fdf6e9', 'water': '#8fd4ee', 'tuft': '#659c6e', 'deep': .45,
          'woods': ((green.broad_tree, '#7abc70'), (green.linden, '#8ec87c'), (green.birch, '#a9d07c'), (green.round_tree, '#f4bccb'),
              (green.fir, '#68a985'), (green.poplar, '#6db386'), (green.broad_tree, '#92c66f')),
          'bushes': ('#7abc70', '#8ec87c', '#6bb083'), 'beds': (('#f58ac0', '#ffffff', '#ffb9d6'), ('#b79be0', '#8fa6ee', '#ffffff'), ('#ffd257', '#ffffff', '#ffab5e')),
          'far': ('🌻', '🐑', '🍄', '🌷', '🐑', '🍄'), 'night': False, 'snow': False}
# Snow is white, and its shade blue; the ways were cleared, and are as cold and wet as the roads.
WINTER = {'snow': True, 'deep': .05, 'grass': '#fffefd', 'tuft': '#a9bde6', 'road': '#93a5bf', 'paving': '#bfc6d6', 'beds': (('#d9566a', ), ('#7f93cf', ), ('#d9566a', ))}
SCENES = {1001: SUMMER,
          1002: SUMMER | {'grass': '#f6bccf', 'deep': .3, 'road': '#c99f86', 'paving': '#e3cbdc', 'tuft': '#f59ab5', 'water': '#fff3da',
              'woods': ((green.lolly, '#8fe0d0'), (green.round_tree, '#ffb0c8'), (green.linden, '#c9b0f5'), (green.lolly, '#ffb0c8'), (green.broad_tree, '#a5e6d8'), (green.lolly, '#ffe27a')),
              'bushes': ('#8fe0d0', '#ffb0c8', '#c9b0f5'), 'far': ('🍭', '🧁', '🍩', '🍬', '🍦', '🍪')},
          1003: SUMMER | WINTER | {'water': '#bfe6f5',
              'woods': ((green.snowy_fir, '#6fae9a'), (winter_plants.birch, '#8d6f72'), (green.snowy_fir, '#7fbfa8'), (winter_plants.oak, '#94705f'), (green.snowy_fir, '#5f9e94'), (green.snowy_fir, '#74b3a4')),
              'bushes': ('#83b79f', '#93c2b0', '#7db09c'), 'far': ('⛄', '🐧', '🛷', '⛄', '🐧', '🛷')},
          1008: SUMMER | {'grass': '#a48fc0', 'road': '#7f7a98', 'paving': '#b8a5ab', 'tuft': '#7f6aa0', 'water': '#7fc96a',
              'woods': ((green.broad_tree, '#e08a4a'), (green.bare, '#f0a04a'), (green.linden, '#d9a04a'), (green.round_tree, '#b9645f'), (green.bare, '#d9674a'), (green.pine, '#7d62a6')),
              'bushes': ('#7a5a9a', '#d98a4a', '#8f6fb0'), 'night': True, 'beds': (('#ffb04a', '#ffe08a'), ('#c9a8f0', '#ffffff'), ('#ff8a5e', '#ffd257')), 'far': ('🎃', '👻', '🍄', '🦇', '🎃', '👻')},
          1011: SUMMER | {'grass': '#a9c677', 'road': '#a49aa0', 'paving': '#d2bda9',
              'woods': ((green.pine, '#6fa85f'), (green.round_tree, '#f7b3c4'), (green.linden, '#8fbf5f'), (green.round_tree, '#fbd3dc'), (green.pine, '#5f9a68'), (green.willow, '#a3cb6c')),
              'far': ('🏮', '🎋', '🎍', '🏮', '🎋', '🎍')},
          1012: SUMMER | WINTER | {'water': '#cfeaf8',
              'woods': ((green.snowy_fir, '#4f9e6a'), (winter_plants.oak, '#94705f'), (green.snowy_fir, '#5fae74'), (winter_plants.birch, '#8d6f72'), (green.snowy_fir, '#57a67a'), (green.snowy_fir, '#6fb87f')),
              'bushes': ('#5fae74', '#7fbb92', '#6fb87f'), 'far': ('🎄', '🎁', '⛄', '🎄', '🎁', '⛄')},
          1013: SUMMER | {'grass': '#5d8296', 'road': '#5f5f88', 'paving': '#b9a9b4', 'floor': '#d8d0dc', 'tuft': '#4a6c82', 'water': '#3f62b8',
              'woods': ((green.broad_tree, '#b0804e'), (green.round_tree, '#b0685e'), (green.pine, '#5b9a86'), (green.linden, '#4f8f8f'), (green.linden, '#c08f56'), (green.willow, '#5f8f86')),
              'bushes': ('#4f8f8f', '#5b9a86', '#9a6f62'), 'night': True, 'beds': (('#ffe08a', '#fff6d6'), ('#b7a6ea', '#e6dcff'), ('#f0a88a', '#ffe0c4')), 'far': ('🏮', '🎋', '🏮', '🍄', '🏮', '🎋')}}
