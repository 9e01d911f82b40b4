#!/bin/sh
# Speaks the numbers of the count-in with flite (Debian's package "flite"). The recordings are kept beside
# this script, so that building the sounds needs no speech synthesiser.
set -e
cd "$(dirname "$0")"
number=1
for word in one two three four; do
  flite -voice slt --setf duration_stretch=0.8 -t "$word" -o "count-$number.wav"
  flite -voice slt --setf duration_stretch=1.3 -t "$word" -o "count-$number-slow.wav"
  number=$((number + 1))
done
