# What the game plays is made from content here: effects by our own synthesiser, music by abc2midi, for the instruments of a
# sound font.
set(generated ${CMAKE_BINARY_DIR}/generated)

add_executable(synth tools/synth.cpp engine/base/Content.cpp engine/base/Json.cpp engine/base/Log.cpp)
target_link_libraries(synth PRIVATE settings)
set(sounds ${CMAKE_SOURCE_DIR}/content/sounds.json)
add_custom_command(OUTPUT ${generated}/sounds DEPENDS synth ${sounds} VERBATIM
  COMMENT "Making the sound effects"
  COMMAND synth ${sounds} ${generated}/sounds)
set(assets ${generated}/sounds)

file(MAKE_DIRECTORY ${generated}/music)
file(GLOB pieces CONFIGURE_DEPENDS content/music/*.abc)
foreach(piece ${pieces})
  cmake_path(GET piece STEM name)
  set(midi ${generated}/music/${name}.mid)
  # Its complaints about wrong bars and the like don't make abc2midi fail by themselves.
  add_custom_command(OUTPUT ${midi} DEPENDS ${piece} VERBATIM
    COMMENT "Music: ${name}"
    COMMAND sh -c "! abc2midi '${piece}' -o '${midi}' | grep -E 'Error|Warning'")
  list(APPEND music ${midi})
endforeach()

# Of the font only what is played goes along.
set(font /usr/share/sounds/sf2/FluidR3_GM.sf2)
set(cut ${CMAKE_SOURCE_DIR}/tools/instruments)
add_custom_command(OUTPUT ${generated}/instruments.sf2 DEPENDS ${cut} ${font} ${music} VERBATIM
  COMMENT "Cutting out the instruments"
  COMMAND ${cut} ${font} ${generated}/instruments.sf2 ${music})
list(APPEND assets ${music} ${generated}/instruments.sf2)

add_custom_target(assets DEPENDS ${assets})
